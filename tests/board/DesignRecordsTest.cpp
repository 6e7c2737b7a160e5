// The objects of a board design in their records, and with what they contain.
#include <gmock/gmock.h>

#include <cstring>

#include "board/EDABoard.h"
#include "board/EDAComponent.h"
#include "board/EDAElectricalVia.h"
#include "board/EDAElectricalViasAssembly.h"
#include "board/EDALayer.h"
#include "geometry/PRJSolidCuboid.h"
#include "project/operations/PartTypes.h"
#include "support/ModelObjects.h"

namespace {

// Finds no attribute for whatever is asked, so objects made from scribbled records stay without
// attachments.
const FindAttribute nothing = [](const EntityRecord&, uint32_t) { return nullptr; };

std::string bytesOf(const PartRecord& record) {
  std::string bytes(800, '\0');
  struct Whole {
    char bytes[800];
  };
  const auto whole = record.get<Whole>();
  std::memcpy(bytes.data(), whole.bytes, bytes.size());
  return bytes;
}

// Every byte is one that no object would write.
PartRecord scribbled(uint32_t type) {
  struct Whole {
    char bytes[800];
  } whole;
  std::memset(whole.bytes, 0x5A, sizeof whole.bytes);
  return PartRecord(type, whole);
}

}  // namespace

TEST(DesignRecords, KeepWhatTheyHoldAndWhatNobodyKnows) {
  int count = 0;
  for (const PartType& type : getPartTypes()) {
    if (type.typeCode < TypeCode::designBoard || type.typeCode == TypeCode::controller || !type.get) continue;
    SCOPED_TRACE(type.typeCode);
    ++count;
    ObjectRecord object;
    initGeometryRecord(object, type.typeCode, "Design");
    const auto first = type.make(object, scribbled(type.typeCode), nothing);
    // Both targets start with the same scribble, so a byte that get leaves alone stays 0x5A and is
    // not mistaken for a written zero.
    PartRecord written = scribbled(type.typeCode);
    type.get(*first, written);
    const auto second = type.make(object, written, nothing);
    // The serials are made equal first, or a number of its own could make the second record
    // differ.
    second->setSerial(first->getSerial());
    PartRecord again = scribbled(type.typeCode);
    type.get(*second, again);
    EXPECT_EQ(bytesOf(again), bytesOf(written));
    EXPECT_EQ(bytesOf(written).substr(220), std::string(580, 0x5A));  // behind all fields
    EXPECT_EQ(bytesOf(written).substr(52, 4), std::string(4, 0x5A));
    const bool isBoard = type.typeCode == TypeCode::designBoard;
    // For a board, bytes 68 to 71 must stay untouched as well as 52 to 55; for the other types the
    // choice falls back on 52.
    EXPECT_EQ(bytesOf(written).substr(isBoard ? 68 : 52, 4), std::string(4, 0x5A));
  }
  // Guards the loop itself: if its condition let no type through, the test would pass with nothing
  // compared.
  EXPECT_EQ(count, 11);
}

TEST(DesignRecords, ReadCodesBeyondTheirListsAsTheSheetShowsThem) {
  PartRecord record = scribbled(TypeCode::designBoard);
  EDABoard board;
  // One scribbled record feeds three objects. Its codes are in no list, so each read must fall
  // back on a fixed value: 0 for the three of the board, 6 for the model of the component.
  board.setFromEDARecord(record);
  EXPECT_EQ(board.rotationCode, 0u);
  EXPECT_EQ(board.mounting.type, 0u);
  EXPECT_EQ(board.modellingLevel, 0u);
  EDAComponent component;
  component.setFromEDARecord(record);
  EXPECT_EQ(component.modelCode, 6u);
  EXPECT_EQ(component.partNumber, std::string(32, 0x5A));  // its end is missing
  EDALayer layer;
  // Starts from a kind with another type code, so the change to designPowerLayer can only come
  // from reading the unknown code.
  layer.kind = EDALayer::dielectric;
  EXPECT_EQ(layer.getTypeCode(), TypeCode::designLayer);
  layer.setFromEDARecord(record);
  EXPECT_EQ(layer.getTypeCode(), TypeCode::designPowerLayer);
}

TEST(DesignRecords, CutTextsThatAreTooLong) {
  EDAComponent component;
  // 40 characters are cut to 32. A zero must follow them in the record, or the string made from
  // the field would run on.
  component.partNumber = std::string(40, 'p');
  component.referenceDesignator = "U7";
  PartRecord record;
  component.getRecord(record);
  const auto written = record.get<EDAComponentRecord>();
  EXPECT_EQ(std::string(written.partNumber), std::string(32, 'p'));
  EXPECT_EQ(std::string(written.referenceDesignator), "U7");
}

TEST(EDAAssembly, TakesTheContentOfAnotherOneInPlace) {
  // Declared before root and so destroyed after it, which keeps them alive as long as the tree
  // they are attached to.
  TestAttribute own(AttributeType::material), around(AttributeType::material);
  PRJAssembly root;
  EDABoard& source = *root.addChild(std::make_unique<EDABoard>());
  EDABoard& target = *root.addChild(std::make_unique<EDABoard>());
  // The boards are placed differently, so the moved child keeps its global box only if its own
  // transform is adapted.
  source.translateLocal({5, 0, 0});
  target.rotateAboutAxis('z', 90);
  target.addChild(std::make_unique<TestBlock>("First"));
  PRJTransfObj& second = *source.addChild(std::make_unique<TestBlock>("Second"));
  const ZYNDoubleBox before = second.getGlobalBox();
  root.attachAttribute(around);
  target.takeChildrenFrom(source);
  EXPECT_EQ(target.getMaterial(), &around);
  EXPECT_TRUE(target.isLightweight());
  EXPECT_TRUE(source.userChildren().empty());
  EXPECT_EQ(second.getSiblingPosition(), 2u);
  EXPECT_TRUE(second.getGlobalBox().equals(before));

  source.attachAttribute(own);
  // Here the taker is a child of the source and must not take itself. It stays the one child and
  // still gets its material from the source.
  EDABoard& inner = *source.addChild(std::make_unique<EDABoard>());
  inner.takeChildrenFrom(source);  // which is all that there is, and around it
  EXPECT_EQ(source.userChildren().size(), 1u);
  EXPECT_EQ(inner.getMaterial(), &own);
}

TEST(EDAAssembly, LeavesGroupsOfViasAsTheyAre) {
  EDAElectricalViasAssembly from, to;
  from.addChild(std::make_unique<EDAElectricalVia>());
  to.takeChildrenFrom(from);
  EXPECT_EQ(to.userChildren().size(), 1u);
  EXPECT_FALSE(to.isLightweight());
  to.rotationCode = 2;
  to.setFromEDARecord(PartRecord());
  EXPECT_EQ(to.rotationCode, 2u);  // they have no record
}

TEST(EDAAssembly, IsLightweightForItsPlainContent) {
  EDABoard board;
  const EDAComponent component;
  const EDALayer layer;
  const PRJSolidCuboid connector;
  EXPECT_FALSE(board.isLightweightForChild(layer));
  board.setLightweight(true);
  EXPECT_TRUE(board.isLightweightForChild(layer));
  EXPECT_TRUE(board.isLightweightForChild(connector));
  EXPECT_FALSE(board.isLightweightForChild(component));
  EDABoard carrier;
  // Copied from the board that just said yes for the connector. Once mounted on a carrier, it says
  // no for the same block.
  auto plugged = std::make_unique<EDABoard>(board);
  EDABoard& mounted = *carrier.addChild(std::move(plugged));
  EXPECT_FALSE(mounted.isLightweightForChild(connector));
  EXPECT_FALSE(mounted.canResizeInDirection(1));
  EXPECT_TRUE(carrier.canResizeInDirection(1));
}
