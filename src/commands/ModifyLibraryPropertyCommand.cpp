/*
 * Instantiates the maker template for the command that changes library settings.
 */
#include "commands/ModifyLibraryPropertyCommand.h"

template class zynscript::MakerOf<zyncmd::ModifyLibraryPropertyCommand>;
