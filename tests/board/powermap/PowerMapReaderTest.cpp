#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <fstream>
#include <sstream>
#include <string>

#include "board/powermap/power_map_reader.h"
#include "support/TemporaryDirectory.h"

namespace {

using testing::HasSubstr;

const std::string header =
    "Net \"VCC CORE\",1\n"
    "LayerCount = 3\n"
    "Layer: 0,TOP,0,0.01\n"
    "Layer: 1,CORE,0.01,0.05\n"
    "Layer: 2,\"BOTTOM\",0.06,0.02\n"
    "X_offset = 1\n"
    "Y_offset = -2\n"
    "Dx = 0.1\n"
    "Dy = 0.2\n"
    "N_x = 4\n"
    "N_y = 3\n";

const std::string sample = header +
                           "Via: 0,2,1.2,-1.7,0.02,0.1,x,0.001\n"
                           "Layer = 0\n"
                           "Row 0: 0.5,0,0,0\n"
                           "Row 1: 0.25,0.125,0,0\n"
                           "Layer = 2\n"
                           "Row 2: 0,0,0.25,,1e-2\n";

class PowerMapReader : public testing::Test {
 protected:
  std::string write(const std::string& text) {
    std::ofstream(path, std::ios::binary) << text;
    return path;
  }
  std::unique_ptr<qx::net> read(const std::string& text) { return qx::power_map_reader(write(text)).read(); }
  std::string errorOf(const std::string& text) {
    try {
      read(text);
    } catch (const qx::QXPMReadException& error) {
      return error.what();
    }
    return "";
  }

  TemporaryDirectory directory;
  std::string path = directory.path / "net.txt";
};

// All that a file can put into a net.
std::string describe(const qx::net& net) {
  std::ostringstream out;
  net.print(out);
  for (const auto& layer : net.getLayers()) {
    out << layer->getName() << ' ' << layer->z() << ' ' << layer->thickness() << ' ' << layer->carriesCells() << ':';
    for (const qx::cell_value& cell : layer->getCells())
      out << ' ' << cell.row << ',' << cell.column << '=' << cell.value;
    for (const qx::outline& each : layer->getOutlines())
      out << " [" << each.doubledArea << ' ' << each.perimeter << ']';
    out << '\n';
  }
  for (const qx::via& via : net.getVias()) via.print(out);
  return out.str();
}

}  // namespace

TEST_F(PowerMapReader, FileBecomesANetInMetresWithItsBottomLayerFirst) {
  std::string wide = sample;
  wide.replace(wide.find("N_x = 4"), 7, "N_x = 5");
  testing::internal::CaptureStdout();
  const std::unique_ptr<qx::net> net = qx::loadNet(write(wide));
  EXPECT_EQ(testing::internal::GetCapturedStdout(),
            "CSV file has been loaded \n"
            "Net : name=VCC CORE x_offset=0.0254 y_offset=-0.0508 dx=0.00254 dy=0.00508 nx=5 ny=3 fTotalPower=1.235\n"
            "Number of vias [1]\n\n");
  EXPECT_EQ(describe(*net),
            "Net : name=VCC CORE x_offset=0.0254 y_offset=-0.0508 dx=0.00254 dy=0.00508 nx=5 ny=3 fTotalPower=1.235\n"
            "Number of vias [1]\n"
            "BOTTOM 0 0.000508 1: 2,2=0.25 2,4=0.01 [2 0.01524] [2 0.01524]\n"
            "CORE 0.000508 0.00127 0:\n"
            "TOP 0.001778 0.000254 1: 0,0=0.5 1,0=0.25 1,1=0.125 [6 0.03048]\n"
            "Via : startLayer=TOP(0.002032) endLayer=BOTTOM(0) centreX=0.03048 centreY=-0.04318 diameter=0.000508 "
            "power=0.1");
}

TEST_F(PowerMapReader, OrderOfRowsAndForeignLinesDoNotMatter) {
  const std::string block = "Layer = 0\nRow 0: 0.5,0.25\nRow 1: 0.25,0,0,1\nRow 2: 0,2\n";
  const std::string expected = describe(*read(header + block));
  for (const char* other : {
           "Layer = 0\nRow 0: 0.5,0.25\nRow 1: 0.25,0,0,1\nRow 2: 0,2",
           "Layer = 0\nRow 2: 0,2\nRow 1: 0.25,0,0,1\nRow 0: 0.5,0.25\n",
           "Row 0: 0.5,0.25\r\nLayer = 0\r\nRow 1: 0.25,0,0,1\r\nRow 2: 0,2\r\n",
           "\n Row 0: 9\nrow 0: 9\nRow\t0: 9\nLayer = 0\nN_x=7\nRow 2: 0,2\nRow 1: 0.25,0,0,1\nRow 0: 0.5,0.25\n",
           "Layer = 0\nRow 0: 0.5\nRow 0: 0,0.125\nRow 0: nan,0.125,inf\nRow 1: 0.25,0,0,1\nRow 2 8,8\nRow 2: 0,2\n",
       }) {
    EXPECT_EQ(describe(*read(header + other)), expected) << other;
  }
  EXPECT_EQ(describe(*read(header + block + std::string(1, '\0') + "\nLayer = 1\nRow 0: 1\n")), expected);
}

TEST_F(PowerMapReader, ASecondBlockReplacesCellsButAddsOutlinesAndPower) {
  const auto net = read(header + "Layer = 1\nRow 0: 1,1\nLayer = 1\nRow 2: 0,0,0,4\n");
  const qx::layer& layer = *net->getLayer(1);
  ASSERT_EQ(layer.getCells().size(), 1u);
  EXPECT_EQ(layer.getCells()[0].value, 4);
  EXPECT_EQ(layer.getOutlines().size(), 2u);
  EXPECT_EQ(net->getTotalPower(), 6);
}

TEST_F(PowerMapReader, NamesLoseTheirQuotesOnly) {
  const std::pair<const char*, const char*> names[] = {
      {"Net VCC_CORE\n", "VCC_CORE"},
      {"Net \"VCC CORE\",3\n", "VCC CORE"},
      {"Net \"\"\n", "\"\""},
      {"Net a\"\"b c\"\"d\n", "b c"},
      {"Net VCC\r\n", "VCC\r"},
      {"Net 3\" wide\n", "3\" wide"},
      {"Net first\nNet second %s\n", "second %s"},
      {"Net \"\"\"\"\n", "\"\"\"\""},
  };
  for (const auto& [text, name] : names) EXPECT_EQ(read(text)->getName(), name) << text;
}

TEST_F(PowerMapReader, ValueFollowsTheEqualsSignOrTheBlank) {
  const std::pair<const char*, float> offsets[] = {
      {"X_offset = 1.5", 1.5f}, {"X_offset =1.5", 1.5f}, {"X_offset 1.5", 1.5f},       {"X_offset=1.5", 0},
      {"X_offset", 0},          {"X_offset = nan", 0},   {"X_offset = 2e-1 in", 0.2f},
  };
  for (const auto& [line, inches] : offsets) {
    EXPECT_FLOAT_EQ(read("Net n\n" + std::string(line) + "\nN_y =8")->getXOffset(), inches * 0.0254f) << line;
  }
  EXPECT_EQ(read("Net n\nN_x 3\nN_y =8")->getNy(), 8u);
}

TEST_F(PowerMapReader, ASecondNetStartsAfresh) {
  EXPECT_EQ(describe(*read(sample + header + "Layer = 1\nRow 0: 1\n")),
            describe(*read(header + "Layer = 1\nRow 0: 1\n")));
}

TEST_F(PowerMapReader, TotalPowerOfManyTinyCellsIsTheirSum) {
  std::string text = "Net n\nLayerCount = 1\nLayer: 0,a,0,1\nN_x = 1000\nN_y = 1000\nLayer = 0\n";
  std::string values;
  for (int i = 0; i < 1000; ++i) values += "1.1e-6,";
  for (int i = 0; i < 1000; ++i) text += "Row " + std::to_string(i) + ": " + values + '\n';
  EXPECT_FLOAT_EQ(read(text)->getTotalPower(), 1.1f);
}

TEST_F(PowerMapReader, AbsurdFilesEndInAnExceptionThatNamesTheLine) {
  const std::pair<std::string, const char*> cases[] = {
      {"", "no net"},
      {"LayerCount = 1\n", "line 1: no net"},
      {"Row 0: 1\n", "line 1: no net"},
      {"Net n\nLayerCount = -1\n", "line 2: there cannot be so many layers"},
      {"Net n\nLayerCount = 1000000000\n", "so many layers"},
      {"Net n\nLayerCount = 99999999999999999999\n", "too large"},
      {header + "Layer: 3,a,0,1\n", "line 12: the layer count leaves no place for layer 3"},
      {header + "Layer: -1,a,0,1\n", "layer -1"},
      {header + "Layer: 1,a,0\n", "line 12: a field is missing"},
      {header + "Via: 0,1,0,0,1\n", "a field is missing"},
      {header + "Via: 0,3,0,0,1,0\n", "not defined"},
      {header + "Layer = 4294967296\n", "layer 4294967296 is not defined"},
      {"Net n\nLayerCount = 2\nLayer = 1\n", "layer 1 is not defined"},
      {header + "Layer = 0\nLayerCount = 3\n", "layer 0 is removed"},
      {"Net n\nN_x = -1\nN_y = 1\n", "so many cells"},
      {"Net n\nN_x = 65536\nN_y = 65536\n", "so many cells"},
      {"Net n\nN_x = 9000000000000000000\nN_y = 9000000000000000000\n", "so many cells"},
      {header + "Layer = 1\nRow 3: 1\n", "\"CORE\" has a power outside the grid, in row 3, column 0"},
      {header + "Layer = 1\nRow 0: 0,0,0,0,1\nLayer = 0\n", "row 0, column 4"},
      {header + "Layer = 1\nRow -1: 1\n", "row -1"},
      {"Net n\nX_offset = 1e39\n", "line 2: a number is too large"},
      {"Net n\nDx = -1e999\n", "too large"},
      {header + "Layer = 1\nRow 0: 1e300\n", "total power is too large"},
  };
  for (const auto& [text, problem] : cases) EXPECT_THAT(errorOf(text), HasSubstr(problem)) << text;
}

TEST_F(PowerMapReader, AFileCutOffAnywhereEndsInANetOrTheException) {
  for (std::size_t length = 0; length < sample.size(); ++length) {
    write(sample.substr(0, length));
    try {
      qx::power_map_reader(path).read()->normalise();
    } catch (const qx::QXPMReadException&) {
    }
  }
}

TEST_F(PowerMapReader, FewCellsOnAHugeGridAreReadQuickly) {
  std::string text = "Net n\nLayerCount = 1\nLayer: 0,a,0,1\nN_x = 30000\nN_y = 30000\n";
  for (int i = 0; i < 500; ++i) text += "Layer = 0\nRow 29999: 1\nRow 0: 1\n";
  EXPECT_EQ(read(text)->getLayer(0)->getOutlines().size(), 1000u);
}

TEST_F(PowerMapReader, OnlyARegularFileCanBeOpened) {
  for (const std::string& name : {path, directory.path.string()}) {
    try {
      qx::loadNet(name);
      FAIL() << name;
    } catch (const qx::QXPMReadException& error) {
      EXPECT_EQ(error.what(), "Cannot open file: " + name);
    }
    EXPECT_FALSE(qx::checkFile(name));
  }
}

TEST_F(PowerMapReader, FormatCheckLooksForTheHeader) {
  const std::string start = "Net n\nLayerCount = 2\n", layers = "Layer: 0,a,0,1\nanything\n";
  const std::string grid = "X_offset = 0\nY_offset = 0\nDx = 1\nDy = 1\nN_x = 1\nN_y = 1";
  std::string windows;
  for (const char c : start + layers + grid) windows += c == '\n' ? "\r\n" : std::string(1, c);
  const std::pair<std::string, bool> cases[] = {
      {start + layers + grid, true},
      {windows, true},
      {sample, true},
      {"", false},
      {start, false},
      {start + "Layer: 0,a,0,1\n" + grid, false},
      {"Net n\nLayerCount = 0\n" + grid, false},
      {"Net n\nLayerCount\n" + grid, false},
      {"Net n\nLayerCount = 9000000000000000000\n" + grid, false},
      {start + layers + "X_offset = 0\nDx = 1\nY_offset = 0\nDy = 1\nN_x = 1\nN_y = 1\n", false},
      {"\n" + start + layers + grid, false},
  };
  for (const auto& [text, answer] : cases) EXPECT_EQ(qx::checkFile(write(text)), answer) << text;
}
