/*
 * Checks circuits, sources, outputs and field components of electromagnetic models against the
 * records they are made from. A circuit makes elements of its own from records, and the use count
 * of a shared transient tells how many of them are alive. Sources look names up through one
 * resolver installed for all, which a test has to remove again. Comparisons show which fields
 * count as content and which do not.
 */
#include <gmock/gmock.h>

#include <cstring>

#include "attributes/AttributeValues.h"
#include "attributes/NameResolver.h"
#include "attributes/PRJCircuitP.h"
#include "attributes/PRJEMOutputP.h"
#include "attributes/PRJEMSourceP.h"
#include "attributes/PRJFieldComponentP.h"
#include "support/RecordingVisitor.h"

namespace {

using testing::ElementsAre;

CircuitElementAttributeRecord between(uint32_t a, uint32_t b) {
  CircuitElementAttributeRecord record;
  record.nodeA = a;
  record.nodeB = b;
  return record;
}

TEST(PRJCircuitP, ListsItsNodesOnceAndOwnsItsElements) {
  PRJTransientP pulse = makeTransient("Pulse");
  PRJCircuitP circuit{CircuitAttributeRecord()};
  EXPECT_TRUE(circuit.getNodeNumbers().empty());
  // Nodes 2 and 3 occur twice but are listed once. 0xffffffff comes out as the signed number -1
  // and therefore sorts first.
  CircuitElementAttributeRecord elements[] = {between(1, 2), between(2, 3), between(3, 0xffffffff)};
  for (auto& element : elements) circuit.addElement(element, &pulse);
  EXPECT_THAT(circuit.getNodeNumbers(), ElementsAre(-1, 1, 2, 3));
  {
    const auto copy = circuit.copy();
    // Three elements in the circuit and three in its copy, each attached to the transient.
    EXPECT_EQ(pulse.getUseCount(), 6u);
    EXPECT_TRUE(copy->getElement(0)->isOtherEntity(*circuit.getElement(0)));
    // The copied elements have identities of their own, so a serial of the original finds nothing
    // in the copy.
    EXPECT_FALSE(copy->removeElement(elements[1].identity.serial));
    copy->getElement(0)->setNodeA(9);
  }
  // The copy ended with its block and released its three uses.
  EXPECT_EQ(pulse.getUseCount(), 3u);
  EXPECT_TRUE(circuit.removeElement(elements[1].identity.serial));
  EXPECT_FALSE(circuit.removeElement(elements[1].identity.serial));
  EXPECT_EQ(pulse.getUseCount(), 2u);
  // Still there although the copy's first element got node 9, so the two share no elements. The
  // record asked with names no transient, and that does not matter.
  EXPECT_TRUE(circuit.hasElement(between(1, 2)));
  EXPECT_FALSE(circuit.hasElement(between(2, 3)));

  CircuitElementAttributeRecord record = between(7, 8);
  // Two elements are left, so index 2 is past the end and the record keeps its 7. Index 1 now
  // holds the former third element, with node 3.
  EXPECT_EQ(circuit.getElementRecord(2, record).nodeA, 7u);
  EXPECT_EQ(circuit.getElementRecord(1, record).nodeA, 3u);
  EXPECT_TRUE(record.transient == pulse.getIdentity());
  RecordingVisitor visitor;
  circuit.accept(visitor);
  EXPECT_EQ(visitor.calls.front(), "visitPRJCircuitP");
  EXPECT_EQ(visitor.calls.back(), "leaveEntity");
}

TEST(PRJEMSourceP, IsComparedByWhatItSaysAndKeepsNamesWhole) {
  const PRJTransientP pulse = makeTransient("Pulse");
  EMSourceAttributeRecord record;
  // Fills the field to its last byte and leaves no terminator; the name read from it stops at 255
  // characters.
  std::memset(record.referenceName, 'x', sizeof record.referenceName);
  PRJEMSourceP source(record);
  EXPECT_EQ(source.getReferenceName(), std::string(255, 'x'));
  EXPECT_EQ(source.getAvailabilityMask(), emAnalysis);

  using Change = void (*)(EMSourceAttributeRecord&);
  const struct {
    Change change;
    bool isEqual;
  } cases[] = {{[](auto& r) { r.sourceValueUnit = 1; }, true},
               {[](auto& r) { r.referenceName[255] = 'y'; }, true},
               {[](auto& r) { r.referenceName[3] = 'X'; }, false},
               {[](auto& r) { r.sourceValue = 1e-9f; }, false}};
  for (const auto& [change, isEqual] : cases) {
    EMSourceAttributeRecord other = record;
    change(other);
    EXPECT_EQ(source.isEqual(PRJEMSourceP(other)), isEqual) << &change - &cases[0].change;
  }
  // The transient does not count either: a source without one equals a source with one.
  EXPECT_TRUE(source.isEqual(PRJEMSourceP(record, const_cast<PRJTransientP*>(&pulse))));
}

TEST(PRJEMSourceP, AsksTheNameResolverOfAModelAlone) {
  struct Resolver final : NameResolver {
    // The answers differ on purpose, so that a result tells which call it came from: 4 for the
    // length of "coil", 7 or 3.
    uint64_t query(const std::string& name) override { return name.size(); }
    uint64_t queryAlternative(const std::string&) override { return 7; }
    int64_t queryValues(const std::string&, uint64_t& a, uint64_t&, uint64_t&) override { return a = 3; }
    bool updateName(std::string& name) override { return name.resize(300, 'n'), true; }
  } resolver;
  EMSourceAttributeRecord record;
  std::strcpy(record.referenceName, "coil");
  PRJEMSourceP source(record);
  record.referenceMode = 1;
  PRJEMSourceP model(record);
  uint64_t a = 9, b = 9, c = 9;
  EXPECT_FALSE(model.updateName());
  EXPECT_EQ(model.queryName() + model.queryNameValues(a, b, c) + a + b + c, 0u);

  NameResolver::install(&resolver);
  EXPECT_FALSE(source.updateName());
  // `source` has the reference mode of a new record, so this answers 0 without the resolver's 3,
  // while `queryName` does reach it.
  EXPECT_EQ(source.queryNameValues(a, b, c), 0);
  EXPECT_EQ(source.queryName(), 4u);
  EXPECT_EQ(model.queryNameValues(a, b, c), 3);
  EXPECT_TRUE(model.updateName());
  // The resolver makes the name 300 long; 255 are kept, the 4 of "coil" and 251 more.
  EXPECT_EQ(model.getReferenceName(), "coil" + std::string(251, 'n'));
  // The resolver is local to this test, so a pointer left installed would dangle.
  NameResolver::install(nullptr);
}

TEST(PRJEMOutputP, KeepsTheWordsThatItsRecordLacks) {
  EMOutputAttributeRecord record;
  EXPECT_THAT(PRJEMOutputP(record).getOutputSettings(), ElementsAre(0, 3, 1, 1, 1, 0, 0, 0, 0, 0, 1, 1, 1));
  // Word n stands at place n - 1 of the settings: clearing 3, 4, 11 and 12 changes the places 2,
  // 3, 10 and 11.
  record.word3 = record.word4 = record.word11 = record.word12 = 0;
  const PRJEMOutputP output(record);
  EXPECT_THAT(output.getOutputSettings(), ElementsAre(0, 3, 0, 0, 1, 0, 0, 0, 0, 0, 0, 0, 1));
  EXPECT_FALSE(output.isEqual(PRJEMOutputP(EMOutputAttributeRecord())));

  FieldComponentAttributeRecord components;
  const PRJFieldComponentP all(components);
  // Another name leaves components equal; a single changed flag below does not.
  components.identity.setName("Other");
  EXPECT_TRUE(all.isEqual(PRJFieldComponentP(components)));
  components.componentFlags[5] = 1;
  EXPECT_FALSE(all.isEqual(PRJFieldComponentP(components)));
}

}  // namespace
