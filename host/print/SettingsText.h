// What a project has beside its geometry and a new one has not, as text: its groups, its attributes, and a line for
// each setting, with its name, what it belongs to, its value and the unit. Nothing while there are none.
#pragma once

#include <functional>
#include <iosfwd>
#include <memory>
#include <string>
#include <vector>

#include "data/DataSet.h"
#include "model/ShownInTurn.h"

class HeadlessHost;
class Project;

// All that the sheet of one thing can show, filled by `thing`: several where it shows what it holds in turn.
using Sheets = std::vector<std::unique_ptr<zyndata::DataSet>>;
template <class Thing>  // an attribute or an object
Sheets sheetsOf(Thing& thing, const std::function<std::unique_ptr<zyndata::DataSet>()>& make) {
  Sheets sheets;
  const auto look = [&] { thing.fillDataSet(*sheets.emplace_back(make())); };
  auto* const inTurn = dynamic_cast<ShownInTurn*>(&thing);
  inTurn ? inTurn->showEach(look) : look();
  return sheets;
}

// What users see there and not in the sheet of a new thing, a text each: "conductivity 10 W/(m K)". What all sheets
// have in common comes first, and once. Without units, colours, notes, and what is told already.
using IsTold = std::function<bool(const zyndata::Property& setting)>;
std::vector<std::string> describeChanges(const Sheets& sheets, const zyndata::DataSet& usual, const Project& project,
                                         const IsTold& isTold);

void printSettings(std::ostream& out, HeadlessHost& host);
void printGroups(std::ostream& out, const Project& project);  // by their numbers
// Those that a new project does not have as they are, how often they are used, and what they hold.
void printAttributes(std::ostream& out, Project& project, const Project& unchanged);
