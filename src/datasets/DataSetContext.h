// What hears of changes that model code makes while a data set is applied. Programs set it where they want to know.
#pragma once

#include <span>

#include "base/EntityRecord.h"
#include "data/CurvePoint.h"
#include "datasets/NodeIdLink.h"

struct NetworkLinkSpec;
enum class NetworkLinkChange { added, changed, removed };

class DataSetContext {
 public:
  virtual void fanCurveChanged(const EntityRecord& part, std::span<const CurvePoint> curve) = 0;
  // All resistances of a thermal network, and the capacitance of each of its nodes.
  virtual void setNetworkLinks(const EntityRecord& /*network*/, std::span<const NodeIdLink> /*links*/) {}
  virtual void setNodeValue(const EntityRecord& /*node*/, bool /*hasValue*/, double /*value*/) {}
  // A resistance in the network of a package.
  virtual void networkLinkChanged(const EntityRecord& /*part*/, NetworkLinkChange, const NetworkLinkSpec& /*link*/) {}

 protected:
  ~DataSetContext() = default;
};
