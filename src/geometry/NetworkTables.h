// The tables of a compact thermal network: how much heat each junction gives off, and the resistances between nodes.
// Nodes 1 to 16 are places of the package; a junction is node 0 together with its own number.
#pragma once

#include <cstddef>
#include <cstdint>
#include <optional>
#include <utility>
#include <vector>

#include "records/RecordExchange.h"

struct NetworkJunctionSpec {
  int32_t junctionId = 0;
  float power = 0;  // in watts

  friend bool operator==(const NetworkJunctionSpec&, const NetworkJunctionSpec&) = default;
};

struct NetworkLinkSpec {
  uint32_t nodeA = 0;
  int32_t junctionA = 0;
  uint32_t nodeB = 0;
  int32_t junctionB = 0;
  float resistance = 0;  // in K/W

  friend bool operator==(const NetworkLinkSpec&, const NetworkLinkSpec&) = default;
};

// For undo: which junction, and which two nodes in whichever order.
std::optional<int32_t> keyOf(const NetworkJunctionSpec& junction);
std::pair<uint32_t, uint32_t> keyOf(const NetworkLinkSpec& link);

// Whether two links join the same nodes, in whichever order. Junctions below 1 are the first one.
bool sameLinkEnds(const NetworkLinkSpec& a, const NetworkLinkSpec& b);

class NetworkTables {
 public:
  friend bool operator==(const NetworkTables&, const NetworkTables&) = default;

  const std::vector<NetworkJunctionSpec>& getNodes() const { return nodes_; }  // by junction number, each once
  std::size_t getNodeCount() const { return nodes_.size(); }
  NetworkJunctionSpec getNodeAt(std::size_t index) const;  // zeros past the end
  void setNode(const NetworkJunctionSpec& node);           // adds it, or gives it another power
  void removeNode(const NetworkJunctionSpec& node);        // whatever its power is
  void removeNodeAt(std::size_t index);
  float sumNodePowers() const;
  void scaleNodePowers(double factor);
  void copyNodePowers(const NetworkTables& other);  // by position; 0 where the other one has no more

  const std::vector<NetworkLinkSpec>& getLinks() const { return links_; }  // as they were added
  void addLink(const NetworkLinkSpec& link);                               // in place of one between the same nodes
  void removeLink(const NetworkLinkSpec& link);                            // between these nodes
  void removeLinkAt(std::size_t index);
  void setLinkValue(const NetworkLinkSpec& link);  // gives the one between these nodes another resistance
  // Appends the links with an end of exactly these numbers: here junction 0 is not the first one.
  void getLinksOfNode(std::vector<NetworkLinkSpec>& found, uint32_t node, int32_t junction) const;

  void setContent(std::vector<NetworkJunctionSpec> nodes, std::vector<NetworkLinkSpec> links) {  // as it was listed
    nodes_ = std::move(nodes), links_ = std::move(links);
  }
  void exchangeRecords(RecordExchange& x) { x("junctions", nodes_), x("links", links_); }

 private:
  std::vector<NetworkJunctionSpec> nodes_;
  std::vector<NetworkLinkSpec> links_;
};
