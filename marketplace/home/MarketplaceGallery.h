#pragma once

#include "marketplace/home/HomePainter.h"
#include "marketplace/service/ProductCatalogue.h"

/** Draws the catalogue's products, and placeholders in the slots that they leave. Returns the area of each slot: an empty
    one for a placeholder. */
std::vector<HomePainter::Area> drawMarketplaceGallery (const HomePainter&, HomePainter::Area, const ProductCatalogue&, int numSlots);
