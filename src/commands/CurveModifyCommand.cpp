/*
 * Instantiates the makers for two commands of the curve header.
 */
#include "commands/CurveModifyCommand.h"

template class zynscript::MakerOf<zyncmd::CurveModifyGeometryCommand>;
template class zynscript::MakerOf<zyncmd::CurveModifyAttributeCommand>;
