/*
 * Instantiates MakerOf explicitly for the five commands, so that its members are generated here
 * even if nothing else uses them.
 */
#include "commands/AttributePropertyCommands.h"

template class zynscript::MakerOf<zyncmd::ModifyAttributePropertyCommand>;
template class zynscript::MakerOf<zyncmd::TableModifyRowAttributeCommand>;
template class zynscript::MakerOf<zyncmd::TableCreateRowAttributeCommand>;
template class zynscript::MakerOf<zyncmd::TableDeleteRowAttributeCommand>;
template class zynscript::MakerOf<zyncmd::TableSelectRowsAttributeCommand>;
