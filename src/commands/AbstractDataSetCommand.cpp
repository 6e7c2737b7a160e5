#include "commands/AbstractDataSetCommand.h"

#include "commands/SwapKept.h"

namespace zyncmd {

CommandDoResult AbstractDataSetCommand::doAction() {
  DataSet* dataSet = getDataSet();
  if (!dataSet) return CommandDoResult::failed;
  // What could be converted is applied, even when the rest makes the command fail.
  const bool converted = arguments.empty() ? zynscript::dataSetToArguments(arguments, *dataSet)
                                           : zynscript::argumentsTodataSet(arguments, *dataSet);
  const bool applied = apply(*dataSet);
  return converted && applied ? CommandDoResult::done : CommandDoResult::failed;
}

bool AbstractDataSetCommand::performSwap() {
  return swapKept(keptDataSet_, [this](const auto& kept, auto& replaced) { return setData(*kept, replaced); });
}

}  // namespace zyncmd
