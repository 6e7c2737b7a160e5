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
  second = first;  // with its name
  EXPECT_EQ(library.findByName<PRJSurfaceP>("Paint"), &third);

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
  ObjectRegistry model;
  AttributeLibrary library(model);
  PRJSurfaceP &paint = addSurface(library, "Paint"), &film = addSurface(library, "Film");
  const std::function<void()> changes[] = {[&] { paint.makeNewSerial(); }, [&] { paint.setSerial(film.getSerial()); },
                                           [&] { paint = film; }};
  for (const auto& change : changes) {
    const unsigned number = paint.getNumber();
    const ZYNSerial before = paint.getSerial();
    change();
    EXPECT_EQ(library.find(before), nullptr);
    EXPECT_EQ(library.find(paint.getSerial()), &paint);
    EXPECT_EQ(library.find(film.getSerial()), &film);
    EXPECT_EQ(model.serialOf(number), paint.getSerial());
  }
  EXPECT_TRUE(library.remove(paint));
}

TEST(AttributeLibrary, KeepsAttributesByTheirTypeAndRefusesOthers) {
  ObjectRegistry model;
  AttributeLibrary library(model);
  TECThermalRecord record{};
  const PRJProperty* const cooler = library.add(std::make_unique<PRJTECThermalP>(record));
  EXPECT_EQ(library.list(AttributeType::thermal).at(0), cooler);

  DebyeAttributeRecord term;
  auto debye = std::make_unique<PRJDebyeP>(initRecord(term, "Term"));
  EXPECT_EQ(library.add(std::move(debye)), nullptr);
  EXPECT_NE(debye, nullptr);
  EXPECT_EQ(library.list(AttributeType::debye).size(), 0u);
}

TEST(AttributeLibrary, HandsAllAttributesOverAndDeletesThemWhileTheyUseOneAnother) {
  ObjectRegistry model, otherModel;
  AttributeLibrary library(model), other(otherModel);
  PRJMaterialP& old = addMaterial(library, "Steel", nullptr);
  PRJSurfaceP& finish = addSurface(other, "Paint");
  PRJMaterialP &first = addMaterial(other, "Steel", &finish), &second = addMaterial(other, "Brass", &finish);
  TransientAttributeRecord pulse;
  ThermalAttributeRecord thermal;
  PRJTransientP* const transient = other.add(std::make_unique<PRJTransientP>(initRecord(pulse, "Pulse")));
  other.add(std::make_unique<PRJThermalP>(initRecord(thermal, "Chip"), transient));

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
