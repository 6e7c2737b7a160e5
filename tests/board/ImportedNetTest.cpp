// Imported nets: where their power map lies, what they answer of it, and what hangs on them.
#include <gmock/gmock.h>

#include <filesystem>
#include <set>

#include "attributes/PRJMaterialP.h"
#include "attributes/PRJRadiationP.h"
#include "attributes/PRJSurfaceP.h"
#include "attributes/PRJThermalP.h"
#include "board/PRJQXNet.h"
#include "board/PRJQXNetLayer.h"
#include "board/powermap/power_map_reader.h"
#include "geometry/PRJSolidCuboid.h"
#include "hostdata/PowerMapDataSet.h"
#include "records/RecordText.h"
#include "support/TemporaryDirectory.h"
#include "support/TextFile.h"

namespace {

using testing::ElementsAre;

// Two layers with power, the upper one with a watt, and 4 x 2 cells of a tenth by a fifth of an inch.
std::string mapWith(const std::string& upperPower) {
  // The cells span x from 1 to 1.4 and y from -1 to -0.6 inches, the layers z from 0 to 0.5. Rows
  // may be shorter than N_x; cells without a value add no power. CORE has no rows, so it is not
  // among the layers with power.
  return "Net VCC\nLayerCount = 3\nLayer: 0,TOP,0,0.1\nLayer: 1,CORE,0.1,0.3\nLayer: 2,BOTTOM,0.4,0.1\n"
         "X_offset = 1\nY_offset = -1\nDx = 0.1\nDy = 0.2\nN_x = 4\nN_y = 2\nVia: 0,2,1.2,-0.9,0.02,0,x,0.001\n"
         "Layer = 0\nRow 0: " +
         upperPower + "\nLayer = 2\nRow 1: 0,0.5\n";
}

// With an empty name the net takes the one in the file; a name given here goes before it.
QXNetRecord recordOf(std::string_view file, const char* name = "") {
  QXNetRecord record;
  record.identity.setName(name);
  putText(record.fileName, file);
  return record;
}

class ImportedNet : public testing::Test {
 protected:
  ImportedNet() {
    for (const char* folder : {"PDProject", "PDTemp"}) std::filesystem::create_directory(directory.path / folder);
  }
  void write(const std::string& file, const std::string& text = mapWith("1")) {
    writeTextFile(directory.path / file, text);
  }
  PRJQXNet read(const QXNetRecord& record) { return {ObjectRecord(), record, root}; }
  // Paths are relative to the root and sorted, so a test can compare the whole tree at once.
  // Capitals sort first: PDTemp/some.csv comes before damaged.csv.
  std::set<std::string> files() const {
    std::set<std::string> found;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(directory.path)) {
      if (entry.is_regular_file()) found.insert(entry.path().lexically_relative(directory.path));
    }
    return found;
  }
  static double powerOf(PRJQXNet& net) {
    // The start value shows whether the net answered at all: -1 is what remains when getTotalPower
    // writes nothing.
    double power = -1;
    net.getTotalPower(power);
    return power;
  }

  TemporaryDirectory directory;
  // Must stay behind directory, since members are initialised in the order of their declaration.
  std::string root = directory.path;
};

}  // namespace

TEST_F(ImportedNet, IsReadFromTheProjectAndElseFromWhatWasNotSavedYet) {
  write("PDTemp/net.csv");
  PRJQXNet first = read(recordOf("net.csv"));
  EXPECT_STREQ(first.getName(), "VCC");
  EXPECT_EQ(powerOf(first), 1.5);
  // The map is in inches and the box in metres: x starts at 1 inch, which is 0.0254, y ends at -1
  // + 2 * 0.2 = -0.6 inches and z at 0.4 + 0.1 = 0.5.
  const ZYNDoubleBox box = first.getGlobalBoundingBox();
  EXPECT_NEAR(box.lo[0], 0.0254, 1e-8);
  EXPECT_NEAR(box.hi[1], -0.6 * 0.0254, 1e-8);
  EXPECT_NEAR(box.hi[2], 0.5 * 0.0254, 1e-8);

  first.setName("Supply");
  PRJQXNet again = read(first.getRecord());
  EXPECT_STREQ(again.getName(), "Supply");
  EXPECT_EQ(again.getGlobalBoundingBox().size(), box.size());
  // Now both folders have a net.csv, and the one in PDProject must win: 4 + 0.5 = 4.5 instead of
  // 1.5.
  write("PDProject/net.csv", mapWith("4"));
  PRJQXNet saved = read(first.getRecord());
  EXPECT_EQ(powerOf(saved), 4.5);
  saved.state.deactivated = 1;
  EXPECT_EQ(powerOf(saved), -1);
}

TEST_F(ImportedNet, HasANameThatCanBeTyped) {
  // The line ends with a carriage return, which must not become part of the name, whether the net
  // is read, copied or reloaded.
  write("PDTemp/net.csv", "Net VCC\r\nLayerCount = 0\r\n");
  PRJQXNet net = read(recordOf("net.csv"));
  EXPECT_STREQ(net.getName(), "VCC");
  EXPECT_STREQ(PRJQXNet(net).getName(), "VCC");
  net.reloadNet(directory.path / "PDTemp/net.csv");
  EXPECT_STREQ(net.getName(), "VCC");
}

TEST_F(ImportedNet, CanBeWithoutAMap) {
  PRJQXNet net = read(recordOf(QXNetRecord::withoutFile, "Ground"));
  EXPECT_STREQ(net.getName(), "Ground");
  EXPECT_FALSE(net.getNet());
  EXPECT_EQ(powerOf(net), -1);
  EXPECT_EQ(net.getGlobalBoundingBox().size(), Vector3D());
  EXPECT_EQ(net.getRepresentativeCuboid().getGlobalBox().size(), Vector3D());
  // Without a root the constructor does not look for the file, so a missing one leaves the net
  // without a map and nothing is thrown.
  EXPECT_FALSE(PRJQXNet(ObjectRecord(), recordOf("net.csv")).getNet());
}

TEST_F(ImportedNet, NeverLeavesTheProject) {
  // Lies beside the two folders, just where "../outside.csv" would lead from either of them. So
  // the names are refused although there is a file to be found.
  write("outside.csv");
  const auto before = files();
  for (const char* name : {"../outside.csv", "..\\outside.csv", "c:outside.csv", "", ".", ".."}) {
    SCOPED_TRACE(name);
    EXPECT_THROW(read(recordOf(name)), qx::QXPMReadException);
    // Made without a root, because reading would throw. That gives an object with the bad name, on
    // which the file operations can be tried; each has to return false and leave the tree as it
    // was.
    PRJQXNet net(ObjectRecord(), recordOf(name));
    EXPECT_FALSE(net.moveFileToProject(root));
    EXPECT_FALSE(net.copyFileToProject(root, root));
    EXPECT_FALSE(net.copyFileFrom(net));
    EXPECT_EQ(PRJQXNet::findFile(root, name), "");
  }
  EXPECT_THROW(read(recordOf("gone.csv")), qx::QXPMReadException);
  EXPECT_EQ(files(), before);
}

TEST_F(ImportedNet, HasAFileOfItsOwnWhenItWasCopied) {
  write("PDProject/net12.csv7");
  const PRJQXNet net = read(recordOf("net12.csv7"));
  // Starts with the name of the original, so a copy that took over this name would fail the insert
  // below as well.
  std::set<std::string> names{net.getFileName()};
  for (int i = 0; i < 20; ++i) {
    const auto copy = net.clone();
    auto& own = dynamic_cast<PRJQXNet&>(*copy);
    EXPECT_TRUE(own.getFileName().starts_with("net12.csv")) << own.getFileName();
    EXPECT_TRUE(names.insert(own.getFileName()).second);
    // The copies share the map in memory; only the file on disk is doubled for each.
    EXPECT_EQ(own.getNet(), net.getNet());
    EXPECT_TRUE(own.hasSerial(own.getRecord().identity.serial));
    EXPECT_NE(own.getSerial(), net.getSerial());
  }
  // The original and 20 copies. Each clone is gone by the end of its round, so the files must
  // outlast the nets that name them.
  EXPECT_EQ(files().size(), 21u);
  std::filesystem::remove(directory.path / "PDProject/net12.csv7");
  // With no file left to copy, the new net keeps the old name and does not fail.
  EXPECT_EQ(PRJQXNet(net).getFileName(), "net12.csv7");
}

TEST_F(ImportedNet, TakesItsFileToTheProjectThatIsSaved) {
  write("PDTemp/net.csv");
  PRJQXNet net = read(recordOf("net.csv"));
  ASSERT_TRUE(net.moveFileToProject(root));
  EXPECT_THAT(files(), ElementsAre("PDProject/" + net.getFileName()));
  // A second move finds nothing in PDTemp any more and reports false.
  EXPECT_FALSE(net.moveFileToProject(root));

  const TemporaryDirectory other;
  std::filesystem::create_directory(other.path / "PDProject");
  const std::string before = net.getFileName();
  // Unlike the move, this leaves the first project's file in place. The net takes a new name and
  // from then on points into the other project.
  ASSERT_TRUE(net.copyFileToProject(root, other.path));
  EXPECT_NE(net.getFileName(), before);
  EXPECT_EQ(net.getFilePath(), other.path / "PDProject" / net.getFileName());
  EXPECT_THAT(files(), ElementsAre("PDProject/" + before));

  // Common file systems allow 255 bytes for a name, so there is little room to lengthen this one.
  // The name after the move must still fit into the record, or reading from that record would not
  // find the file.
  const std::string longName(250, 'a');
  write("PDTemp/" + longName);
  PRJQXNet longest = read(recordOf(longName));
  ASSERT_TRUE(longest.moveFileToProject(root));
  EXPECT_EQ(powerOf(longest), powerOf(*std::make_unique<PRJQXNet>(ObjectRecord(), longest.getRecord(), root)));
}

TEST_F(ImportedNet, ShowsItsLayersFromTheTopAndItsVias) {
  write("some.csv");
  const auto net = PRJQXNet::import(ObjectRecord(), directory.path / "some.csv", root);
  EXPECT_THAT(files(), ElementsAre("PDTemp/some.csv", "some.csv"));
  ASSERT_EQ(net->userChildren().size(), 3u);
  // Positions count from 1. The cast to a reference throws if the child there is not a layer, so
  // the vias cannot pass for one.
  const auto layerAt = [&](uint32_t position) {
    return dynamic_cast<PRJQXNetLayer&>(*net->findChildByPosition(position)).getPowerLayer();
  };
  EXPECT_EQ(layerAt(1)->getName(), "TOP");
  EXPECT_EQ(layerAt(2)->getName(), "BOTTOM");
  EXPECT_STREQ(net->findChildByPosition(2)->getName(), "BOTTOM");
  net->insertChild(1, net->removeChild(*net->findChildByPosition(3)));  // the vias
  // The vias now come first and the two layers stand at 2 and 3. A layer finds its part of the map
  // by its position among the siblings, so the one at 2 shows BOTTOM and the one at 3 has nothing
  // to show.
  EXPECT_EQ(layerAt(2)->getName(), "BOTTOM");
  EXPECT_EQ(layerAt(3), nullptr);
  EXPECT_EQ(PRJQXNetLayer().getPowerLayer(), nullptr);

  write("damaged.csv", "Net VCC\nLayer: 4,TOP,0,1\n");
  EXPECT_THROW(PRJQXNet::import(ObjectRecord(), directory.path / "damaged.csv", root), qx::QXPMReadException);
  // The failed import must not leave its copy in PDTemp.
  EXPECT_THAT(files(), ElementsAre("PDTemp/some.csv", "damaged.csv", "some.csv"));
}

TEST_F(ImportedNet, CarriesAFinishAsAWholeAndRadiationByFace) {
  PRJQXNet net = read(recordOf(QXNetRecord::withoutFile));
  PRJQXNetVias& vias = *net.addChild(std::make_unique<PRJQXNetVias>());
  PRJSurfaceP finish{SurfaceAttributeRecord()}, ofMaterial{SurfaceAttributeRecord()};
  PRJRadiationP radiation{RadiationAttributeRecord()};
  PRJMaterialP copper{MaterialAttributeRecord()};
  PRJThermalP thermal{ThermalAttributeRecord()};
  copper.attachments().attach(&ofMaterial, "surfacefinish", "property");

  EXPECT_FALSE(net.attachAttribute(thermal));
  EXPECT_FALSE(net.attachAttribute(finish, 1));
  EXPECT_TRUE(net.attachAttribute(copper));
  // The net has no finish yet, so the one attached to its material answers, with the net itself as
  // the origin.
  EXPECT_EQ(net.getAttribute(AttributeType::surface, 2), &ofMaterial);
  EXPECT_EQ(net.getAttributeOrigin(AttributeType::surface, 2), AttributeOrigin::object);
  // Refused for face 1 above, but taken here. It then answers for face 2 too and goes before the
  // finish of the material.
  EXPECT_TRUE(net.attachAttribute(finish, 5));
  EXPECT_EQ(net.getAttribute(AttributeType::surface, 2), &finish);
  EXPECT_TRUE(net.attachAttribute(radiation, 3));
  // The vias have nothing attached and ask their net. Radiation stays with its face: 3 has it, 4
  // does not.
  EXPECT_EQ(vias.getAttribute(AttributeType::radiation, 3), &radiation);
  EXPECT_EQ(vias.getAttributeOrigin(AttributeType::surface, 3), AttributeOrigin::allFaces);
  EXPECT_EQ(vias.getAttribute(AttributeType::radiation, 4), nullptr);
  EXPECT_EQ(PRJQXNetVias().getAttribute(AttributeType::material), nullptr);

  const PRJSolidCuboid& block = net.getRepresentativeCuboid();
  EXPECT_EQ(block.getMaterial(), &copper);
  EXPECT_EQ(block.getSurfaceFinish(4), &finish);
  EXPECT_EQ(block.getRadiation(3), &radiation);
  net.detachAttribute(AttributeType::material);
  net.detachAttribute(AttributeType::surface);
  net.detachAttribute(AttributeType::radiation, 3);
  // The same block is handed out again, so references to it stay good, and it must have lost what
  // the net lost. The copper's count of 0 shows that neither of them still holds it.
  EXPECT_EQ(&net.getRepresentativeCuboid(), &block);
  EXPECT_EQ(block.getMaterial(), nullptr);
  EXPECT_EQ(block.getSurfaceFinish(4), nullptr);
  EXPECT_EQ(block.getRadiation(3), nullptr);
  EXPECT_EQ(copper.getUseCount(), 0u);
}

TEST_F(ImportedNet, IsOneSolidInTheGridWhereverItStands) {
  write("PDTemp/net.csv");
  PRJAssembly board;
  PRJQXNet& net = *board.addChild(std::make_unique<PRJQXNet>(ObjectRecord(), recordOf("net.csv"), root));
  // The turns add up, so the board stands at 0, 90 and 120 degrees. At the last the net is
  // oblique, yet its block must still fill the box that is parallel to the global axes.
  for (const double turn : {0, 90, 30}) {
    board.rotateAboutAxis('z', turn);
    PRJSolidCuboid& block = net.getRepresentativeCuboid();
    const ZYNDoubleBox is = block.getGlobalBox(), wanted = net.getGlobalBoundingBox();
    for (int i = 0; i < 3; ++i) {
      EXPECT_NEAR(is.lo[i], wanted.lo[i], 1e-12);
      EXPECT_NEAR(is.hi[i], wanted.hi[i], 1e-12);
    }
    // The block carries the total power of the map, 1 + 0.5, in the value that getTemperature
    // returns.
    EXPECT_EQ(block.getThermal()->getTemperature(), 1.5f);
  }
  // The unit boxes of what it shows are no part of it.
  net.addChild(std::make_unique<PRJQXNetVias>());
  BoxCache boxes;
  net.resetInflationBox(boxes);
  // The map alone has a diagonal of about 0.02 m. A unit box of the vias would push the length
  // beyond 1.
  EXPECT_LT(net.getInflationBoxForDimension(3).box.size().length(), 0.1);
}

TEST_F(ImportedNet, OffersItsPlaceAndNamesItsFile) {
  write("PDTemp/net.csv");
  PRJQXNet net = read(recordOf("net.csv"));
  zyndata::PowerMapDataSet set(nullptr);
  net.fillDataSet(set);
  EXPECT_EQ(set.fileName.value, "net.csv");
  // The size follows from the map and cannot be edited, while the place can. Thermal is not
  // offered either, in line with attachAttribute, which refuses it.
  EXPECT_FALSE(set.size.valid);
  EXPECT_TRUE(set.position.valid);
  EXPECT_TRUE(set.getAttachmentDataSet().material.valid);
  EXPECT_FALSE(set.getAttachmentDataSet().thermal.valid);
  zyndata::LocationDataSet ofVias(nullptr);
  net.addChild(std::make_unique<PRJQXNetVias>())->fillDataSet(ofVias);
  EXPECT_FALSE(ofVias.position.valid);
  EXPECT_FALSE(ofVias.deActivate.valid);
  EXPECT_FALSE(ofVias.getAttachmentDataSet().material.valid);
}
