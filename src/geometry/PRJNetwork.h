// The compact thermal network of an electronic package, as the part that stands for the package builds it from its
// record and its tables. The leads that the record describes have standard links. It leaves no lines in the grid by
// itself.
#pragma once

#include "geometry/NetworkTables.h"
#include "geometry/PRJCuboid.h"
#include "geometry/Primitive.h"
#include "records/CompactComponentRecord.h"

class PRJNetwork : public Primitive<PRJNetwork, PRJCuboid, TypeCode::network, &ZYNVisitor::visitPRJNetwork>,
                   public NetworkTables {
 public:
  static constexpr std::array<AttachRule, 0> attachRules{};
  using Primitive::Primitive;
  PRJNetwork(const ObjectRecord& object, const CompactComponentRecord& record, const NetworkTables& tables = {});

  // What the solver is given: with two resistors the one to the top, whatever the tables hold.
  std::size_t getLinkCount() const;
  NetworkLinkSpec getLinkAt(std::size_t index) const;  // zeros past the end; junctions count from 1
  void rebuildLeadLinks();                             // in place of those that are there

  // The nodes numbered without gaps: 1 the first junction, 2 to 17 the places of the package, then the other junctions.
  uint32_t mapLeadNode(uint32_t node) const;  // leads that share a node have the number of the first
  uint32_t getNodeCode(uint32_t node, int32_t junctionId) const;
  // Three of them, of ten bits each: the node's own, and where it lies at the outer top or bottom, those of the
  // package's side and of its end. Node 0 is the junction that is displayed.
  uint32_t getNodeCodeTriple(uint32_t node) const;
  std::size_t getNodeCodeCount() const;

  // Whether the body has sides beside its leads; the second does not tell leads at all sides from those at two.
  bool testLeadsSettings() const { return testLeads(record_.leadsInterconnect); }
  bool testLeadsSettingsMasked() const { return testLeads(record_.leadsInterconnect & ~2u); }

  void addToGridCollector(GridCollector*, TimeCollector*) override {}
  bool isDecomposableForGrid() const override { return false; }

 private:
  bool isTwoResistorModel() const { return record_.modelType == 0; }
  bool testLeads(uint32_t interconnect) const;

  CompactComponentRecord record_;
};
