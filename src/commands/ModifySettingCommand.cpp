/*
 * Instantiates the maker template for each of the three commands that change settings.
 */
#include "commands/ModifySettingCommand.h"

template class zynscript::MakerOf<zyncmd::ModifySolverControlPropertyCommand>;
template class zynscript::MakerOf<zyncmd::TableModifyRowSolverControlCommand>;
template class zynscript::MakerOf<zyncmd::ModifyModelConfigPropertyCommand>;
