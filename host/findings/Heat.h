// The heat that each object of a model gives off, in watts, with all that is in it. The pieces of a part share what the
// part gives off as a whole, and add up to it; the walls of an enclosure take no share. A part that cannot be built
// gives off none; solid components on it still do.
#pragma once

#include <set>
#include <string>
#include <unordered_map>

class PRJTransfObj;
struct ZYNDoubleBox;

class Heat {
 public:
  explicit Heat(PRJTransfObj& root) { measure(root); }  // works it out for all below, once

  double of(const PRJTransfObj& object) const;
  double outside(PRJTransfObj& object, const ZYNDoubleBox& domain) const;  // of that, what lies outside of the domain
  // The part of a component's power that its board spreads over its own two sides. `of` the component leaves it out.
  double spreadOf(const PRJTransfObj& component) const;

  // What the sums leave out, by the names of the attributes and devices that cause it: how heat changes over time, and
  // all heat that follows a temperature or keeps one.
  using Names = std::set<std::string>;
  const Names& overTime() const { return overTime_; }
  const Names& byTemperature() const { return byTemperature_; }

 private:
  double measure(PRJTransfObj& object);
  double measureWhole(PRJTransfObj& object, double content);
  void shareOut(PRJTransfObj& part, double watts, double content);
  void scale(PRJTransfObj& object, double factor);

  std::unordered_map<const PRJTransfObj*, double> watts_, spread_;
  Names overTime_, byTemperature_;
};
