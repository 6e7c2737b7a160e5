/*
 * Checks the tables of nodes and links of a thermal network and the network built from them with a
 * component record. The tables keep each junction and each pair of nodes once, whatever the order
 * of the ends. PRJNetwork takes over the given tables, but derives the links of the leads from the
 * record and gives its nodes codes without gaps. The tests compare links as text in the form
 * "nodeA-nodeB:resistance".
 */
#include <gtest/gtest.h>

#include <sstream>

#include "geometry/PRJNetwork.h"

namespace {

// The two resistances differ so that a result shows which of them it was made from.
CompactComponentRecord package(uint32_t leadNodes, uint32_t interconnect) {
  CompactComponentRecord record;
  record.packageType = 1;
  record.numberOfLeadsNodes = leadNodes;
  record.leadsInterconnect = interconnect;
  record.firstInterconnectResistance = 4;
  record.secondInterconnectResistance = 6;
  return record;
}

std::string linksOf(const NetworkTables& tables) {
  std::ostringstream text;
  for (const NetworkLinkSpec& link : tables.getLinks()) {
    text << link.nodeA << '-' << link.nodeB << ':' << link.resistance << ' ';
  }
  return text.str();
}

TEST(NetworkTables, KeepEachJunctionOnceAndInOrder) {
  NetworkTables tables, other;
  for (const int32_t id : {5, -1, 9, 2}) tables.setNode({id, 1});
  // Replaces the power of junction 5 instead of adding a node, so the sum is 1 + 1 + 1 + 1.5 =
  // 4.5.
  tables.setNode({5, 1.5f});
  EXPECT_EQ(tables.getNodeAt(2).junctionId, 5);
  EXPECT_EQ(tables.sumNodePowers(), 4.5f);
  tables.scaleNodePowers(2);
  EXPECT_EQ(tables.getNodeAt(2).power, 3);
  // The junction alone decides what is removed; the power of 7 is not compared.
  tables.removeNode({-1, 7});
  tables.removeNodeAt(0);
  // Only two nodes are left, so this index is ignored, and reading it below gives an empty node.
  tables.removeNodeAt(2);
  EXPECT_EQ(tables.getNodeCount(), 2u);
  EXPECT_EQ(tables.getNodeAt(2).junctionId, 0);
  other.setNode({1, 8});
  tables.copyNodePowers(other);
  // Powers are copied by position, not by junction: the first node gets 8, and the second, which
  // has no counterpart, gets 0.
  EXPECT_EQ(tables.getNodeAt(0).power, 8);
  EXPECT_EQ(tables.getNodeAt(1).power, 0);
}

TEST(NetworkTables, HaveOneLinkBetweenTwoNodes) {
  NetworkTables tables;
  tables.addLink({17, 0, 4, 0, 2});
  tables.addLink({4, 0, 0, 1, 3});  // the same from the other end: node 17 is the first junction
  tables.addLink({1, 0, 2, 0, 5});
  EXPECT_EQ(linksOf(tables), "4-0:3 1-2:5 ");
  tables.setLinkValue({0, -3, 4, 0, 7});
  // There is no link between 1 and 4, and setting a value does not add one.
  tables.setLinkValue({1, 0, 4, 0, 9});
  EXPECT_EQ(linksOf(tables), "4-0:7 1-2:5 ");
  std::vector<NetworkLinkSpec> found;
  // The link was replaced by one that names this end as node 0 with junction 1, so it is found by
  // that name only.
  tables.getLinksOfNode(found, 17, 0);
  EXPECT_EQ(found.size(), 0u);
  tables.getLinksOfNode(found, 0, 1);
  EXPECT_EQ(found.size(), 1u);
  tables.removeLinkAt(2);
  // The ends are given in reverse, and still the link 1-2 is the one removed.
  tables.removeLink({2, 0, 1, 0, 0});
  EXPECT_EQ(linksOf(tables), "4-0:7 ");
}

TEST(PRJNetwork, HasTheLeadLinksThatItsRecordAsksFor) {
  // With interconnect 0 the resistances 4 and 6 are halved to 2 and 3; with one lead node only the
  // first link is made. The last case has four links with the full values, and three lead nodes
  // give none.
  const struct {
    uint32_t leadNodes, interconnect;
    const char* links;
  } cases[] = {{1, 0, "9-13:2 "},
               {2, 0, "9-13:2 10-14:3 "},
               {2, 4, "9-13:2 10-14:3 "},
               {2, 3, "9-13:4 11-15:4 "},
               {3, 0, ""},
               {4, 1, "9-13:4 11-15:4 10-14:6 12-16:6 "}};
  NetworkTables tables;
  tables.addLink({1, 0, 2, 0, 5});
  // This link joins lead nodes, so it must not be taken over: it appears in none of the results.
  tables.addLink({16, 0, 12, 0, 1});
  tables.setNode({1, 2.5f});
  for (const auto& [leadNodes, interconnect, links] : cases) {
    const PRJNetwork network({}, package(leadNodes, interconnect), tables);
    EXPECT_EQ(linksOf(network), std::string("1-2:5 ") + links);
    EXPECT_EQ(network.sumNodePowers(), 2.5f);
    CompactComponentRecord balls = package(leadNodes, interconnect);
    balls.packageType = 0;
    EXPECT_EQ(linksOf(PRJNetwork({}, balls, network)), "1-2:5 ");  // made anew from a changed record
  }
}

TEST(PRJNetwork, NumbersItsNodesWithoutGaps) {
  CompactComponentRecord record = package(1, 0);
  record.numberOfSideNodes = 2;
  record.displayedJunction = 9;
  NetworkTables tables;
  for (const int32_t id : {3, 7, 9}) tables.setNode({id, 0});
  const PRJNetwork network({}, record, tables);
  EXPECT_EQ(network.getNodeCode(12, 0), 10u);
  EXPECT_EQ(network.getNodeCode(16, 0), 14u);
  const struct {
    int32_t junction;
    // Junction 3 is the first and has code 1, while the others follow after the remaining nodes.
    // An unknown junction such as 4 is treated as the first.
    uint32_t code;
  } junctions[] = {{3, 1}, {7, 18}, {9, 19}, {4, 1}};
  for (const auto& [junction, code] : junctions) EXPECT_EQ(network.getNodeCode(0, junction), code);
  // Three codes are packed into one number with ten bits each, here 4, 8 and 9.
  EXPECT_EQ(network.getNodeCodeTriple(3), 4u + 8 * 1024 + 9 * 1048576);
  // Node 0 stands for the displayed junction, 9, whose code 19 fills all three places.
  EXPECT_EQ(network.getNodeCodeTriple(0), 19u + 19 * 1024 + 19 * 1048576);
  EXPECT_EQ(network.getNodeCodeTriple(5000), 0u);
  EXPECT_EQ(network.getNodeCodeCount(), 19u);
  const PRJNetwork two({}, package(2, 1)), dual({}, package(2, 2));
  // Both results are checked in one number: 14 * 100 + 9 = 1409.
  EXPECT_EQ(two.mapLeadNode(16) * 100 + two.mapLeadNode(11), 1409u);
  EXPECT_EQ(dual.mapLeadNode(11), 11u);
  EXPECT_EQ(dual.getNodeCodeCount(), 17u);
}

TEST(PRJNetwork, IsASingleLinkWithTwoResistors) {
  CompactComponentRecord record;
  record.modelType = 0;
  record.junctionToCaseResistance = 12;
  NetworkTables tables;
  tables.addLink({1, 0, 2, 0, 5});
  const PRJNetwork simple({}, record, tables), general({}, CompactComponentRecord(), tables);
  EXPECT_EQ(simple.getLinkCount(), 1u);
  // The single link is returned for an index beyond the end too, and its resistance comes from the
  // record, not from the given table. The general network returns an empty link for such an index.
  EXPECT_EQ(simple.getLinkAt(5).resistance, 12);
  EXPECT_EQ(simple.getLinkAt(5).nodeB, 1u);
  EXPECT_EQ(simple.getNodeCodeCount(), 2u);
  EXPECT_EQ(general.getLinkAt(5).nodeB, 0u);
  EXPECT_EQ(general.getLinkAt(0).nodeB, 2u);
}

// The two functions disagree for interconnect 3 with top style 0 and for 2 with top style 1, where
// only the one without the mask finds the sides free.
TEST(PRJNetwork, KnowsWhetherLeadsLeaveTheSidesFree) {
  const struct {
    uint32_t topStyle, interconnect;
    bool isFree, isFreeMasked;
  } cases[] = {{0, 0, true, true},   {0, 1, false, false}, {0, 3, true, false},
               {1, 0, false, false}, {1, 2, true, false},  {1, 4, true, true}};
  for (const auto& [topStyle, interconnect, isFree, isFreeMasked] : cases) {
    CompactComponentRecord record = package(1, interconnect);
    record.topStyle = topStyle;
    const PRJNetwork network({}, record);
    EXPECT_EQ(network.testLeadsSettings(), isFree) << interconnect;
    EXPECT_EQ(network.testLeadsSettingsMasked(), isFreeMasked) << interconnect;
  }
}

}  // namespace
