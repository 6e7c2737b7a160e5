// Reads a power-map file: the text in which a board program describes a net, its layers with the power of their cells,
// and its vias. One reader serves one file.
#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "board/powermap/face_map.h"
#include "board/powermap/net.h"

namespace qx {

// The file cannot be opened, or what it says makes no net.
class QXPMReadException : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};

class power_map_reader {
 public:
  explicit power_map_reader(std::string fileName) : fileName_(std::move(fileName)) {}

  std::unique_ptr<net> read();  // as the file has it, not yet normalised; throws QXPMReadException
  bool checkFormat() const;     // whether the file begins with the lines that every such file begins with

 private:
  // A line taken apart from its start, after the keyword's blank.
  class Fields {
   public:
    explicit Fields(std::optional<std::string_view> rest) : rest_(rest) {}
    std::optional<std::string_view> next(char separator);  // nothing when the line has no further field
    std::string_view value() const;                        // after the first '=', else everything

   private:
    std::optional<std::string_view> rest_;
  };
  struct Keyword {
    std::string_view name;
    void (power_map_reader::*act)(Fields);
  };
  static const Keyword keywords[12];

  void readLine(std::string_view line);
  void readNet(Fields fields);
  void readLayerCount(Fields fields);
  void readLayerDefinition(Fields fields);
  void readXOffset(Fields fields) { xOffset_ = toFloat(fields.value()); }
  void readYOffset(Fields fields) { yOffset_ = toFloat(fields.value()); }
  void readDx(Fields fields);
  void readDy(Fields fields);
  void readNx(Fields fields) { nx_ = toInteger(fields.value()); }
  void readNy(Fields fields);
  void readVia(Fields fields);
  void readLayerStart(Fields fields);
  void readRow(Fields fields);
  void makeRoom();
  void finishLayer();

  net& currentNet() const;
  std::string_view nextField(Fields& fields) const;  // of a line that must have it
  std::int64_t toInteger(std::string_view text) const;
  double toDouble(std::string_view text) const;
  float toFloat(std::string_view text) const;
  [[noreturn]] void fail(const std::string& problem) const;
  [[noreturn]] void failInLine(const std::string& problem) const;

  std::string fileName_;
  std::size_t lineNumber_ = 0;
  std::size_t unread_ = 0;          // bytes of the file
  std::size_t possibleLayers_ = 0;  // a file never describes more layers than it has bytes
  std::unique_ptr<net> net_;
  float xOffset_ = 0, yOffset_ = 0, dx_ = 0, dy_ = 0;  // inches, until "N_y" hands the grid to the net
  std::int64_t nx_ = 0;
  double totalPower_ = 0;

  // The power block that is being read. Rows before the first one belong to it.
  std::optional<std::size_t> openLayer_;
  std::vector<cell_value> cells_;
  face_map faces_;
};

}  // namespace qx
