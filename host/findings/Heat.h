// The heat that the objects of a model give off, in watts, each with all that is in it. What a part gives off as a
// whole its pieces share, so that they add up to it. Of an enclosure the walls take nothing. A part that cannot be
// built gives off none, but what stands on it may, as solid components.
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
  // Of a component, what its board spreads over its sides. It does not count as the component's own.
  double spreadOf(const PRJTransfObj& component) const;

  // What the sums leave out, by the names of attributes and devices, each once: the changes by transients, and the heat
  // that follows the temperature or keeps it.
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
