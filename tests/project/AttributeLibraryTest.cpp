/*
 * Tests that an attribute library finds its attributes by serial, name and type, also after they
 * were changed from outside. The tests change attributes through plain references, so the library
 * and its ObjectRegistry have to follow each new name, serial or assignment. Ownership goes in
 * with add, out with remove, back with putBack and over to another library with takeAll, while the
 * objects stay at their addresses.
 */
#include <gtest/gtest.h>

#include <functional>

#include "attributes/PRJMaterialP.h"
#include "attributes/PRJSurfaceP.h"
#include "attributes/PRJTECThermalP.h"
#include "attributes/PRJTransientP.h"
#include "model/ObjectRegistry.h"
#include "project/AttributeLibrary.h"

namespace {

template <class Attribute, class Record, class... More>
Attribute& add(AttributeLibrary& library, const char* name, More... references) {
  Record record;
  return *library.add(std::make_unique<Attribute>(initRecord(record, name), references...));
}

constexpr auto addSurface = add<PRJSurfaceP, SurfaceAttributeRecord>;
// Naming the pointer type lets a test pass nullptr, from which a surface could not be deduced.
constexpr auto addMaterial = add<PRJMaterialP, MaterialAttributeRecord, PRJSurfaceP*>;

TEST(AttributeLibrary, FindsTheFirstInTheListBySerialAndByName) {
  ObjectRegistry model;
  AttributeLibrary library(model);
  PRJSurfaceP &first = addSurface(library, "Paint"), &second = addSurface(library, "Paint"),
              &third = addSurface(library, "Film");
  EXPECT_EQ(library.findByName<PRJSurfaceP>("Paint"), &first);
  EXPECT_EQ(library.findByName<PRJSurfaceP>("paint"), nullptr);
  EXPECT_EQ(library.find<PRJSurfaceP>(third.getSerial()), &third);
  EXPECT_EQ(library.find(third.getSerial()), &third);
  EXPECT_EQ(library.find(third.getSerial(), AttributeType::material), nullptr);

  third.setName("Paint");
  first.setName("Primer");
  EXPECT_EQ(library.findByName<PRJSurfaceP>("Paint"), &second);
  EXPECT_EQ(library.findByName<PRJSurfaceP>("Film"), nullptr);
  // The names are now Primer, Primer and Paint, so the third is the one match left.
  second = first;  // with its name
  EXPECT_EQ(library.findByName<PRJSurfaceP>("Paint"), &third);

  // The caller owns what was removed, so the reference stays valid; renaming it below must not
  // bring it back into the search.
  const std::unique_ptr<PRJProperty> removed = library.remove(first);
  EXPECT_EQ(removed.get(), &first);
  EXPECT_EQ(library.remove(first), nullptr);
  EXPECT_EQ(library.findByName<PRJSurfaceP>("Primer"), &second);
  first.setName("Paint");
  EXPECT_EQ(library.findByName<PRJSurfaceP>("Paint"), &third);
  EXPECT_EQ(library.getIdentity(AttributeType::surface, 0), second.getIdentity());
  EXPECT_EQ(library.getIdentity(AttributeType::surface, 2), EntityRecord());
}

TEST(AttributeLibrary, HasOneOfEachSerialWhoeverGivesThem) {
  ObjectRegistry model, otherModel;
  AttributeLibrary library(model), other(otherModel);
  PRJSurfaceP &paint = addSurface(library, "Paint"), &film = addSurface(library, "Film");
  const struct {
    std::function<void()> change;
    // True where nobody has the new serial and paint takes it; false where film has it and paint
    // keeps its own.
    bool isFree;
  } cases[] = {{[&] { paint.makeNewSerial(); }, true},
               {[&] { paint = PRJSurfaceP(SurfaceAttributeRecord()); }, true},
               {[&] { paint.setSerial(film.getSerial()); }, false},
               {[&] { paint = film; }, false}};
  const auto giveSerials = [&](const AttributeLibrary& owner, const ObjectRegistry& its) {
    for (const auto& [change, isFree] : cases) {
      const unsigned number = paint.getNumber();
      const ZYNSerial before = paint.getSerial();
      change();
      EXPECT_EQ(paint.getSerial() != before, isFree);
      EXPECT_EQ(owner.find(before), isFree ? nullptr : &paint);
      EXPECT_EQ(owner.find(paint.getSerial()), &paint);
      EXPECT_EQ(owner.find(film.getSerial()), &film);
      EXPECT_EQ(its.serialOf(number), paint.getSerial());
      EXPECT_EQ(its.numberOf(before), number);  // by which undo still finds it
    }
  };
  giveSerials(library, model);
  // The same changes run again, to see that the new library and its registry follow them after the
  // hand-over.
  other.takeAll(library);
  giveSerials(other, otherModel);

  std::unique_ptr<PRJProperty> cut = other.remove(paint);  // and nobody else gets its serial
  const unsigned number = paint.getNumber();
  // The serial of the cut attribute stays taken, so film does not get it.
  film.setSerial(paint.getSerial());
  EXPECT_NE(film.getSerial(), paint.getSerial());
  // The serial changes while paint is in no library; after putBack it must be found by the serial
  // that the registry has for its number.
  paint.makeNewSerial();
  EXPECT_EQ(&other.putBack(std::move(cut)), &paint);
  EXPECT_EQ(other.find(otherModel.serialOf(number)), &paint);
}

TEST(AttributeLibrary, KeepsAttributesByTheirTypeAndRefusesOthers) {
  ObjectRegistry model;
  AttributeLibrary library(model);
  TECThermalRecord record{};
  const PRJProperty* const cooler = library.add(std::make_unique<PRJTECThermalP>(record));
  EXPECT_EQ(library.list(AttributeType::thermal).at(0), cooler);

  DebyeAttributeRecord term;
  auto debye = std::make_unique<PRJDebyeP>(initRecord(term, "Term"));
  // add leaves the pointer alone where it refuses the type, so the caller still owns the attribute
  // and can check it after std::move.
  EXPECT_EQ(library.add(std::move(debye)), nullptr);
  EXPECT_NE(debye, nullptr);
  EXPECT_EQ(library.list(AttributeType::debye).size(), 0u);
}

TEST(AttributeLibrary, HandsAllAttributesOverAndDeletesThemWhileTheyUseOneAnother) {
  // The registries are declared before the libraries and so outlive them at the end of the test,
  // where the attributes are deleted while they still refer to one another.
  ObjectRegistry model, otherModel;
  AttributeLibrary library(model), other(otherModel);
  PRJMaterialP& old = addMaterial(library, "Steel", nullptr);
  PRJSurfaceP& finish = addSurface(other, "Paint");
  PRJMaterialP &first = addMaterial(other, "Steel", &finish), &second = addMaterial(other, "Brass", &finish);
  TransientAttributeRecord pulse;
  ThermalAttributeRecord thermal;
  PRJTransientP* const transient = other.add(std::make_unique<PRJTransientP>(initRecord(pulse, "Pulse")));
  other.add(std::make_unique<PRJThermalP>(initRecord(thermal, "Chip"), transient));

  // What arrives is put behind what is there, and equal names do not matter: both Steels are kept,
  // as old and then first.
  library.takeAll(other);
  EXPECT_EQ(other.find(finish.getSerial()), nullptr);
  EXPECT_EQ(other.findByName<PRJMaterialP>("Brass"), nullptr);
  std::vector<PRJMaterialP*> materials;
  for (PRJMaterialP* const material : library.all<PRJMaterialP>()) materials.push_back(material);
  EXPECT_EQ(materials, (std::vector{&old, &first, &second}));
  second.setName("Bronze");
  EXPECT_EQ(library.findByName<PRJMaterialP>("Bronze"), &second);
}

}  // namespace
