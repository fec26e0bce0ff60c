#pragma once

#include "model/instrument/Catalogue.h"
#include "widgets/rows/RowTable.h"

namespace Rows
{
    /** A parameter in hertz on a scale of the panel's own, between the catalogue's ends. */
    inline RowKind frequency (double step, double skew)
    {
        return [=] (const PropertyRow::Target& target)
        {
            const auto index = (size_t) findParameterIndex (target.property);
            const SliderScale scale (lParamRanges[index].start, lParamRanges[index].end, step, skew, "Hz");
            return createRow (target.node, { target.label, target.property, slider (scale), lParamDefaults[index] });
        };
    }
}
