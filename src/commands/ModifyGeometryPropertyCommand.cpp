/*
 * Instantiates the maker template for the command that changes geometry settings.
 */
#include "commands/ModifyGeometryPropertyCommand.h"

template class zynscript::MakerOf<zyncmd::ModifyGeometryPropertyCommand>;
