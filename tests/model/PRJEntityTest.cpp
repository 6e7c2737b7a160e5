/*
 * Pins down what an entity does with its identity: how names are cut and made unique, how a serial
 * is given or kept, how uses are counted and which visitors may meet it. Serial, name and
 * availability mask travel with a copy, while notes are duplicated and the use count stays with
 * the object it was counted on.
 */
#include <gtest/gtest.h>

#include <cstring>
#include <sstream>
#include <string>

#include "model/PRJEntity.h"
#include "model/PRJNotes.h"
#include "support/RecordingVisitor.h"

namespace {

const std::string letters40(40, 'x'), letters32(32, 'x');

TEST(PRJEntity, KeepsNamesOnOneLineOf32Characters) {
  PRJEntity entity;
  const struct {
    const char *given, *kept;
  } names[] = {
      {"Box", "Box"}, {letters40.c_str(), letters32.c_str()}, {"a\nb", "a b"}, {"%s%n", "%s%n"}, {nullptr, ""}};
  for (const auto& [given, kept] : names) {
    entity.setName(given);
    EXPECT_STREQ(entity.getName(), kept);
    EXPECT_TRUE(entity.hasName(kept));
  }
  entity.setName(letters40.c_str());
  // Stored names are cut to 32 characters but the text compared here is not, so the long original
  // no longer matches.
  EXPECT_FALSE(entity.hasName(letters40.c_str()));
  EXPECT_FALSE(entity.hasName(nullptr));
}

TEST(PRJEntity, MakesItsNameUniqueWithALetter) {
  const struct {
    const char* name;
    int n;
    // The letter is n modulo 26, so 27 gives b. A full name loses its last two characters to the
    // suffix: 30 + 2 = 32.
    std::string made;
  } cases[] = {{"Block", 0, "Block_a"}, {"Fan", 27, "Fan_b"}, {letters32.c_str(), 25, std::string(30, 'x') + "_z"}};
  for (const auto& [name, n, made] : cases) {
    PRJEntity entity;
    entity.setName(name);
    entity.makeNameUnique(n);
    EXPECT_EQ(entity.getName(), made);
  }
}

TEST(PRJEntity, TakesTheIdentityOfARecordAndGivesItBack) {
  EntityRecord record;
  std::memset(record.name, 'x', sizeof record.name);  // no end mark
  record.name[1] = '\n';
  // Each construction from this record gets a serial of its own, whereas the identity handed out
  // below carries its serial along. The name has to be read by length, as nothing ends it.
  const PRJEntity first(record), second(record);
  EXPECT_FALSE(first.getSerial().isInvalid());
  EXPECT_TRUE(first.isOtherEntity(second));
  EXPECT_EQ(first.getName(), "x " + std::string(30, 'x'));

  const PRJEntity again(first.getIdentity());
  EXPECT_TRUE(again.isSameEntity(first));
  EXPECT_TRUE(again.hasName(first.getName()));
}

TEST(PRJEntity, IsCopiedWithItsSerialAndNotesOfItsOwn) {
  PRJEntity entity;
  entity.setName("Box");
  entity.setAvailabilityMask(thermalAnalysis);
  entity.setNotes(std::make_unique<PRJNotes>("as measured"));
  const UseRef<PRJEntity> use(&entity);

  PRJEntity copy(entity), assigned;
  const UseRef<PRJEntity> first(&assigned), second(&assigned);
  assigned = entity;
  // Self-assignment must leave the notes in place; the loop below still dereferences them.
  entity = *&entity;
  for (const PRJEntity* made : {&copy, &assigned}) {
    EXPECT_TRUE(made->isSameEntity(entity));
    EXPECT_STREQ(made->getName(), "Box");
    EXPECT_EQ(made->getAvailabilityMask(), thermalAnalysis);
    EXPECT_EQ(made->getNotes()->getText(), "as measured");
    EXPECT_TRUE(made->getNotes()->isOtherEntity(*entity.getNotes()));
  }
  EXPECT_EQ(copy.getUseCount(), 0u);
  EXPECT_EQ(assigned.getUseCount(), 2u);
}

TEST(PRJEntity, CountsUsesWhileReferencesLive) {
  PRJEntity entity;
  {
    // Copying adds a use, moving only hands it over: of three references `first` is empty, which
    // makes 2.
    UseRef<PRJEntity> first(&entity), second = first, moved = std::move(first);
    EXPECT_EQ(entity.getUseCount(), 2u);
    second = nullptr;
    EXPECT_EQ(entity.getUseCount(), 1u);
    moved = &entity;
    EXPECT_EQ(entity.getUseCount(), 1u);
  }
  EXPECT_EQ(entity.getUseCount(), 0u);
  // At zero the count stays at zero instead of wrapping round.
  EXPECT_EQ(entity.decrementUseCount(), 0u);
}

TEST(PRJEntity, PrintsItsIdentity) {
  PRJEntity entity;
  entity.setName("Box %d");
  const UseRef<PRJEntity> first(&entity), second(&entity);
  std::ostringstream printed, put;
  entity.print(printed);
  put << entity;
  EXPECT_EQ(printed.str(), "Serial - " + entity.getSerial().makeString() + "\nName - Box %d\nUse Count - 2\n");
  EXPECT_EQ(put.str(), printed.str());
}

TEST(PRJEntity, IsMetUnderTheOperationOfItsClass) {
  RecordingVisitor visitor;
  PRJEntity().accept(visitor);
  PRJNotes("text").accept(visitor);
  EXPECT_EQ(visitor.calls, (std::vector<std::string>{"visitPRJEntity", "visitPRJNotes"}));
}

TEST(PRJEntity, IsClosedToVisitorsOutsideItsProducts) {
  RecordingVisitor visitor;
  PRJEntity entity;
  EXPECT_TRUE(entity.isOpenTo(visitor));
  entity.setAvailabilityMask(thermalAnalysis | electronicsMarket);
  EXPECT_TRUE(entity.isOpenTo(visitor));
  entity.setAvailabilityMask(hvacMarket);
  EXPECT_FALSE(entity.isOpenTo(visitor));
  visitor.inactiveToo = true;
  EXPECT_TRUE(entity.isOpenTo(visitor));
  entity.setAvailabilityMask(maskFromRecord(0x17D542));  // "not set" in default records
  // Reset first, or the open answer would come from this flag and not from the mask.
  visitor.inactiveToo = false;
  EXPECT_TRUE(entity.isOpenTo(visitor));
}

TEST(ProductMode, CoversWhatIsWhollyInTheProduct) {
  constexpr ProductMode product{thermalAnalysis, electronicsMarket};
  // A mask of 0 is covered too. One bit outside the product is enough to fail: 5 = 1 + 4 is
  // covered, 3 = 1 + 2 is not.
  for (const uint32_t mask : {0, 1, 4, 5}) EXPECT_TRUE(product.covers(mask)) << mask;
  for (const uint32_t mask : {2, 3, 8, 9, 16}) EXPECT_FALSE(product.covers(mask)) << mask;
}

}  // namespace
