#include "export/compile/CompileExporter.h"

bool CompileExporter::exportPlugin (const ExportConfig&)
{
    lastError = "The plug-in's source files are not installed";
    return false;
}
