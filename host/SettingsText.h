// The settings of a project that differ from those of a new one, as text: a line each, with the name of the setting,
// what it belongs to, its value and the unit. Nothing while there are none.
#pragma once

#include <functional>
#include <iosfwd>
#include <string>
#include <vector>

class HeadlessHost;
namespace zyndata {
class DataSet;
class Property;
}  // namespace zyndata

// What users see in a data set and not in another one of its class, a text each: "conductivity 10 W/(m K)". Without
// units, colours, notes, and what is told already.
using IsTold = std::function<bool(const zyndata::Property& setting)>;
std::vector<std::string> describeChanges(const zyndata::DataSet& now, const zyndata::DataSet& usual,
                                         const IsTold& isTold);

void printSettings(std::ostream& out, HeadlessHost& host);
