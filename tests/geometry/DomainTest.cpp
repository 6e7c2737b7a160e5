/*
 * Checks the objects that bound or start a computation: openings with a boundary type and an
 * ambient on each face, the overall domain, and a region with initial values. Most tests fill a
 * data set from the object, change it, apply it and then apply the returned set as the undo, using
 * the two templates below. Others build objects from records or copy them, to show what is stored,
 * what is replaced and what is left behind. Faces count from 1 to 6, and 0 stands for all of them.
 */
#include <gtest/gtest.h>

#include <limits>
#include <sstream>

#include "data/DataChangeRecord.h"
#include "datasets/InitialSubDomainDataSet.h"
#include "geometry/PRJInitialSubDomain.h"
#include "geometry/PRJOverAll.h"
#include "geometry/PRJSolidCuboid.h"
#include "hostdata/CutoutDataSet.h"
#include "model/PRJAssembly.h"
#include "support/FakeResolver.h"
#include "support/ModelObjects.h"
#include "support/RecordingVisitor.h"

namespace {

using zyndata::CutoutDataSet;
using zyndata::InitialSubDomainDataSet;

// Returns a new set with the object's present values. The resolver may be left out where a test
// needs neither attributes by name nor unit settings.
template <class Set>
std::unique_ptr<Set> filledSet(PRJTransfObj& object, zyndata::AttributeResolver* resolver = nullptr) {
  auto set = std::make_unique<Set>(resolver);
  object.fillDataSet(*set);
  return set;
}

// Applies the set and returns the former values in a set with the same resolver. Passing the
// result in again undoes the change, and the result of that call redoes it.
template <class Set>
std::unique_ptr<Set> applyTo(PRJTransfObj& object, Set& next) {
  auto previous = std::make_unique<Set>(next.getAttributeResolver());
  zyndata::DataChangeRecord record;
  object.applyDataSet(next, *previous, record);
  return previous;
}

// Writes the types as seven digits, first the entry for all faces and then faces 1 to 6. So
// 0012000 means symmetry on face 2 and the third type on face 3.
std::string facesOf(const PRJCutOut& cutOut) {
  std::string faces;
  for (int face = 0; face <= 6; ++face) faces += std::to_string(cutOut.getFaceType(face));
  return faces;
}

TEST(PRJCutOut, TakesTheBoundariesOfAllFacesAndOfEach) {
  PRJCutOut cutOut;
  cutOut.setFaceSymmetry(2);
  cutOut.setFaceTypeTwo(3);
  ASSERT_EQ(facesOf(cutOut), "0012000");
  const struct {
    std::vector<int> members;  // that become symmetry planes, 0 being the choice for all
    std::vector<int> opened;
    const char *after, *undone;
  } cases[] = {{{1}, {}, "0112000", "0012000"},   // the third type of a face that nobody touched stays
               {{0}, {}, "0111111", "0010000"},   // one that was changed comes back as open
               {{0}, {4}, "0111011", "0010000"},  // single faces count more than the choice for all
               {{6}, {2}, "0002001", "0012000"}};
  for (const auto& [members, opened, after, undone] : cases) {
    // Each case works on its own copy, since the third type on face 3 does not survive every undo
    // and would otherwise be missing from the next case.
    PRJCutOut changed(cutOut);
    const auto set = filledSet<CutoutDataSet>(changed);
    // The members array starts at 0, so face 6 is members[5]. A value of 1 asks for symmetry and 0
    // for open.
    for (const int member : members) {
      (member == 0 ? set->boundaries.selector : set->boundaries.members[member - 1]).setValue(1);
    }
    // In the third case the choice for all turns the faces into symmetry planes but face 4 stays
    // open, giving 0111011. The leading digit remains 0, because the choice is spread over the
    // faces and not kept as an entry.
    for (const int member : opened) set->boundaries.members[member - 1].setValue(0);
    const auto undo = applyTo(changed, *set);
    EXPECT_EQ(facesOf(changed), after);
    const auto redo = applyTo(changed, *undo);
    EXPECT_EQ(facesOf(changed), undone);
    applyTo(changed, *redo);
    EXPECT_EQ(facesOf(changed), after);
  }
  // Face 0 opens all faces at once, so it has to come before the single symmetry plane, which it
  // would otherwise wipe out.
  cutOut.setFaceOpen(0);
  cutOut.setFaceSymmetry(1);
  cutOut.rotateAboutLine({0, 0, 1}, {}, 90);
  // The quarter turn about z makes the object's own face 1 look towards global face 3. The printed
  // text below still lists the object's own sides.
  EXPECT_EQ(cutOut.getGlobalFaceType(3), BoundaryType::symmetry);
  std::ostringstream text;
  cutOut.print(text);
  EXPECT_TRUE(
      text.str().ends_with(" side 0 open \n side 1 symmetry \n side 2 open \n side 3 open \n side 4 open \n"
                           " side 5 open \n side 6 open \n"));
}

TEST(PRJCutOut, HasAnAmbientForAllFacesAndForEach) {
  TestAttribute outside(AttributeType::ambient), window(AttributeType::ambient), air(AttributeType::fluid);
  PRJCutOut cutOut;
  EXPECT_FALSE(cutOut.attachAttribute(air));
  cutOut.attachAttribute(outside);
  cutOut.attachAttribute(window, 1);
  cutOut.rotateAboutLine({0, 0, 1}, {}, 90);
  EXPECT_EQ(cutOut.getAttribute(AttributeType::ambient, 4), &outside);
  EXPECT_EQ(cutOut.getAttributeOrigin(AttributeType::ambient, 4), AttributeOrigin::allFaces);
  EXPECT_EQ(cutOut.getAttributeOnGlobalFace(AttributeType::ambient, 3), &window);
  // The face now looking towards global face 1 has no ambient of its own and shows the one for all
  // faces.
  EXPECT_EQ(cutOut.getAttributeOnGlobalFace(AttributeType::ambient, 1), &outside);

  FakeResolver resolver;
  resolver.addAttribute(AttributeType::ambient, "Outside", &outside);
  resolver.addAttribute(AttributeType::ambient, "Window", &window);
  const auto set = filledSet<CutoutDataSet>(cutOut, &resolver);
  // Index 4 is face 5. The undo must take away only this attachment, so that the face shows the
  // common ambient again and face 1 keeps its own.
  set->getAttachmentDataSet().ambient.members[4].setAttachment(&window, false);
  const auto undo = applyTo(cutOut, *set);
  EXPECT_EQ(cutOut.getAttribute(AttributeType::ambient, 5), &window);
  EXPECT_EQ(cutOut.getAttribute(AttributeType::ambient, 6), &outside);
  applyTo(cutOut, *undo);
  EXPECT_EQ(cutOut.getAttribute(AttributeType::ambient, 5), &outside);
  EXPECT_EQ(cutOut.getAttribute(AttributeType::ambient, 1), &window);
}

TEST(PRJCutOut, TakesItsPlaceFromARecordOfNumbers) {
  CutOutRecord record;
  record.position = {1, 2, 3};
  record.size = {4, 5, 6};
  PRJCutOut cutOut(record);
  const ZYNDoubleBox box(1, 5, 2, 7, 3, 9);
  EXPECT_TRUE(cutOut.getRelativeExtentBox().equals(box));
  // One size that is not finite rejects the whole record. The position of 9 is valid by itself but
  // must not be taken either, so the box stays as it was.
  for (const float bad : {std::numeric_limits<float>::infinity(), std::numeric_limits<float>::quiet_NaN()}) {
    CutOutRecord other = record;
    other.position[0] = 9;
    other.size[2] = bad;
    EXPECT_FALSE(cutOut.setFromRecord(other));
  }
  EXPECT_TRUE(cutOut.getRelativeExtentBox().equals(box));
  // A copy does not take the mask over but is made for the thermal analysis.
  cutOut.setAvailabilityMask(emAnalysis);
  EXPECT_EQ(PRJCutOut(cutOut).getAvailabilityMask(), thermalAnalysis);
  EXPECT_TRUE(cutOut.clone()->isOtherEntity(cutOut));
}

TEST(PRJOverAll, BelongsToTheAnalysisThatItWasMadeFor) {
  const uint32_t running = currentProductMode().analysis;
  // The exclusive or flips the bits of the running analysis, so the second domain belongs to the
  // other one. The visitor passes over that domain until it asks for inactive objects too.
  PRJOverAll domain, other(running ^ allAnalysesMask);
  EXPECT_EQ(domain.getAvailabilityMask(), running);
  EXPECT_EQ(domain.settings.analysisMask, running);
  RecordingVisitor visitor;
  domain.accept(visitor);
  other.accept(visitor);
  EXPECT_EQ(visitor.calls, std::vector<std::string>{"visitPRJOverAll"});
  visitor.inactiveToo = true;
  other.accept(visitor);
  EXPECT_EQ(visitor.calls.size(), 2u);

  OverAllRecord record;
  record.identity = domain.getIdentity();
  record.size = {1, 1, 1};
  // The record names another analysis, yet the object built from it is available to the thermal
  // one. Its four words are kept on construction but do not come along in the assignment below.
  record.domain = {emAnalysis, {5, 6, 7, 8}};
  PRJOverAll stored(record);
  EXPECT_EQ(stored.getAvailabilityMask(), thermalAnalysis);
  EXPECT_EQ(stored.settings.words[3], 8u);
  domain = stored;
  EXPECT_EQ(domain.settings.words[3], 0u);
}

TEST(PRJOverAll, IsFilledWithOneFluidAndShownAsTheSystem) {
  TestAttribute air(AttributeType::fluid);
  air.setName("Air");
  PRJOverAll domain;
  // The domain holds a single fluid, so the face given here does not matter: each lookup finds the
  // fluid and names the object itself as its origin.
  EXPECT_TRUE(domain.attachAttribute(air, 4));
  EXPECT_EQ(domain.getFluid<TestAttribute>(), &air);
  EXPECT_EQ(domain.getAttribute(AttributeType::fluid, 2), &air);
  EXPECT_EQ(domain.getAttributeOrigin(AttributeType::fluid, 2), AttributeOrigin::object);
  std::ostringstream text;
  domain.print(text);
  EXPECT_NE(text.str().find("fluid attached \nSerial - "), std::string::npos);

  FakeResolver resolver;
  const auto set = filledSet<CutoutDataSet>(domain, &resolver);
  EXPECT_EQ(set->name.value, "System");
  for (const zyndata::Property* setting : std::initializer_list<zyndata::Property*>{
           &set->deActivate, &set->hide, &set->transparency, &set->collapse, &set->localizeGrid,
           &set->getAttachmentDataSet().gridConstraint, &set->getAttachmentDataSet().material,
           &set->getAttachmentDataSet().fluid}) {
    EXPECT_FALSE(setting->valid) << setting->key.name;
  }
  EXPECT_TRUE(set->boundaries.valid && set->getAttachmentDataSet().ambient.valid);
}

TEST(PRJInitialSubDomain, TakesItsValuesWithUndo) {
  FakeResolver resolver;
  // This setting supplies the temperature unit of a set that has a resolver. The later sets are
  // filled without one and show unit 0.
  resolver.unitSettings[4] = 1;
  PRJInitialSubDomain region;
  auto set = filledSet<InitialSubDomainDataSet>(region, &resolver);
  EXPECT_EQ(set->temperatureUnit.value, 1u);
  set->temperature.setStoredValue(60);
  set->getConcentrationProperty(84)->setValue(0.25);
  applyTo(region, *set);

  set = filledSet<InitialSubDomainDataSet>(region);
  EXPECT_EQ(set->temperatureUnit.value, 0u);
  set->temperature.setStoredValue(80);
  set->pressure.setStoredValue(3);
  // Only temperature and pressure change in this step. The undo has to bring back 60 and the state
  // without any pressure, and leave the concentration from the first step at 0.25.
  const auto undo = applyTo(region, *set);
  float value = 0;
  EXPECT_TRUE(region.initialValues.getInitVarValue(7, value));
  EXPECT_EQ(value, 80);
  applyTo(region, *undo);
  set = filledSet<InitialSubDomainDataSet>(region);
  EXPECT_EQ(set->temperature.value, 60);
  EXPECT_FALSE(region.initialValues.getInitVarValue(1, value));  // or the solver would start there without pressure
  EXPECT_EQ(set->getConcentrationProperty(84)->value, 0.25);
}

TEST(PRJInitialSubDomain, IsLeftOutOfCopiesAndOfTheGrid) {
  PRJAssembly assembly;
  for (const char* const name : {"Left", "Region", "Right"}) {
    std::unique_ptr<PRJTransfObj> child = std::make_unique<PRJSolidCuboid>();
    // The region stands between two solids, so the copy also shows that leaving it out keeps the
    // order of its neighbours. Comparing through string_view compares the text and not the
    // pointers.
    if (std::string_view(name) == "Region") child = std::make_unique<PRJInitialSubDomain>();
    child->setName(name);
    assembly.addChild(std::move(child));
  }
  const auto copy = assembly.clone();
  std::vector<PRJTransfObj*> children;
  copy->appendDescendants(children);
  ASSERT_EQ(children.size(), 2u);
  EXPECT_TRUE(children[0]->hasName("Left") && children[1]->hasName("Right"));

  ObjectRecord record;
  // The mask in the record does not count: the region is available to the thermal analysis
  // whatever was stored.
  record.availabilityMask = emAnalysis;
  record.identity.serial.words[0] = 1;
  PRJInitialSubDomain region(record);
  EXPECT_EQ(region.getAvailabilityMask(), thermalAnalysis);
  EXPECT_FALSE(region.canAttachAttribute(AttributeType::material));
}

}  // namespace
