#include "commands/AbstractDataSetCommand.h"

#include <utility>

#include "commands/SwapKept.h"

namespace zyncmd {

AbstractDataSetCommand::AbstractDataSetCommand(std::string_view name, zynscript::CommandArguments given,
                                               zynscript::CommandFlags flags)
    : Command(name, std::move(given), flags) {}

void AbstractDataSetCommand::settle() {
  DataSet* const edited = madeFromArguments ? nullptr : getDataSet();
  if (!edited) return;
  describeEdit(*edited);
  edited->resetValidStates();
  hasWaited_ = hasToWait() && findAgain(*getDataSet());
}

void AbstractDataSetCommand::describeEdit(DataSet& edited) { zynscript::dataSetToArguments(arguments, edited); }

bool AbstractDataSetCommand::findAgain(DataSet& page) {
  return zynscript::findAgain(arguments, zynscript::settingsOf(page));
}

// What was entered goes when the manager loads the page anew, and what it loads as a change is none of the user's.
zyndata::DataSet* AbstractDataSetCommand::getUneditedDataSet() {
  if (DataSet* const edited = getDataSet()) edited->resetValidStates();
  DataSet* const page = getDataSet();
  if (!page) {
    zynscript::note("this program has no such settings");
    return nullptr;
  }
  const bool isFound = !hasWaited_ || findAgain(*page);
  page->resetValidStates();
  if (isFound) return page;
  fail(7, getDescription());
  return nullptr;
}

CommandDoResult AbstractDataSetCommand::doAction() {
  DataSet* const dataSet = getUneditedDataSet();
  if (!dataSet || arguments.empty()) return CommandDoResult::failed;
  const bool converted = zynscript::argumentsTodataSet(arguments, *dataSet);
  if (!converted && flags.refusesUnknownWords) {
    dataSet->resetValidStates();  // so the manager loads it anew
    return CommandDoResult::failed;
  }
  // For a log, what could be converted is applied, even when the rest makes the command fail.
  if (!converted) {
    arguments.clear();
    zynscript::dataSetToArguments(arguments, *dataSet);
  }
  const bool applied = apply(*dataSet);
  return converted && applied ? CommandDoResult::done : CommandDoResult::failed;
}

bool AbstractDataSetCommand::apply(DataSet& dataSet) {
  const bool isTaken = setData(dataSet, keptDataSet_);
  const bool isUnchanged = keptDataSet_ && keptDataSet_->holdsPrevious && !keptDataSet_->isModified();
  if (isUnchanged || !isTaken) keptDataSet_.reset();
  if (!keptDataSet_) flags.canBeUndone = false;
  return isTaken;
}

bool AbstractDataSetCommand::performSwap() {
  return swapKept(keptDataSet_, [this](const auto& kept, auto& replaced) { return setData(*kept, replaced); });
}

}  // namespace zyncmd
