/*
 * Turns the text of a power-map file into a net in one pass over its lines. `read` loads the whole
 * file, looks up the first word of a line in the keyword table, and the handler found there takes
 * the rest apart through Fields. The handlers share the members: powers gather in `cells_` until
 * the next "Layer" line or the end of the text, when finishLayer hands them to the open layer. A
 * net has to be named before lines that add to it, and a layer defined before its block starts.
 * `checkFormat` looks at the first lines alone and builds nothing.
 */
#include "board/powermap/power_map_reader.h"

#include <sys/mman.h>

#include <algorithm>
#include <cmath>
#include <filesystem>
#include <fstream>
#include <limits>
#include <new>
#include <tuple>
#include <utility>

#include "files/NumberText.h"

namespace qx {

namespace {

constexpr std::int64_t maximumCells = 1'000'000'000;

// Only a regular file opens: a directory would read as an empty one.
std::ifstream openFile(const std::string& name) {
  std::error_code ignored;
  std::ifstream in;
  if (std::filesystem::is_regular_file(name, ignored)) in.open(name, std::ios::binary);
  return in;
}

// The first use of memory that is mapped in small pages can take longer than all that is done with it.
void useLargePages(void* memory, std::size_t size) {
  constexpr std::size_t alignment = 4096;
  // madvise wants a start on a page boundary, so align moves the start up and shortens `size` to
  // match, or gives null when no page fits. Of 10,000 bytes that begin 16 past a boundary, 5,920
  // remain and one page of 4,096 is advised.
  void* const first = std::align(alignment, alignment, memory, size);
  if (first) madvise(first, size / alignment * alignment, MADV_HUGEPAGE);
}

// The text between the outermost double quotes of a field; the field itself when they hold nothing.
std::string_view unquote(std::string_view field) {
  const std::size_t first = field.find('"'), last = field.rfind('"');
  if (first == last) return field;
  const std::string_view quoted = field.substr(first, last - first);
  const std::size_t begin = quoted.find_first_not_of('"');
  if (begin == std::string_view::npos) return field;
  return quoted.substr(begin, quoted.find_last_not_of('"') + 1 - begin);
}

// Of a text that begins with no number that its type can hold: whether there is one nevertheless.
bool hasDigits(std::string_view text) {
  text.remove_prefix(std::min(text.find_first_not_of(" \t\r\v\f"), text.size()));
  if (text.starts_with('+') || text.starts_with('-')) text.remove_prefix(1);
  return !text.empty() && text.front() >= '0' && text.front() <= '9';
}

}  // namespace

const power_map_reader::Keyword power_map_reader::keywords[12] = {
    {"Row", &power_map_reader::readRow},
    {"Layer", &power_map_reader::readLayerStart},
    {"Via:", &power_map_reader::readVia},
    {"Net", &power_map_reader::readNet},
    {"LayerCount", &power_map_reader::readLayerCount},
    {"Layer:", &power_map_reader::readLayerDefinition},
    {"X_offset", &power_map_reader::readXOffset},
    {"Y_offset", &power_map_reader::readYOffset},
    {"Dx", &power_map_reader::readDx},
    {"Dy", &power_map_reader::readDy},
    {"N_x", &power_map_reader::readNx},
    {"N_y", &power_map_reader::readNy},
};

std::optional<std::string_view> power_map_reader::Fields::next(char separator) {
  if (!rest_) return std::nullopt;
  const std::size_t end = rest_->find(separator);
  const std::string_view field = rest_->substr(0, end);
  // The last field empties `rest_`, so the next call returns nothing. A closing separator leaves
  // an empty text, which still counts as a field: "1,2," has three.
  if (end == std::string_view::npos) {
    rest_.reset();
  } else {
    rest_->remove_prefix(end + 1);
  }
  return field;
}

std::string_view power_map_reader::Fields::value() const {
  const std::string_view all = rest_.value_or("");
  return all.substr(all.find('=') + 1);  // everything when there is none
}

std::unique_ptr<net> power_map_reader::read() try {
  std::ifstream in = openFile(fileName_);
  if (!in.is_open()) throw QXPMReadException("Cannot open file: " + fileName_);
  const auto size = static_cast<std::size_t>(std::max<std::streamoff>(0, in.seekg(0, std::ios::end).tellg()));
  std::string text;
  // Reserving takes the memory without writing to it, so the hint for large pages still comes
  // before resize fills it.
  text.reserve(size);
  useLargePages(text.data(), size);
  text.resize(size);
  in.seekg(0).read(text.data(), static_cast<std::streamsize>(text.size()));
  if (in.bad()) fail("it cannot be read to its end");
  // A file that has become shorter since it was measured ends the read early without setting
  // badbit; only the bytes that arrived are kept.
  text.resize(static_cast<std::size_t>(in.gcount()));
  possibleLayers_ = text.size();
  std::string_view rest = std::string_view(text).substr(0, text.find('\0'));  // the text ends at the first zero byte
  while (!rest.empty()) {
    const std::string_view line = rest.substr(0, rest.find('\n'));
    unread_ = rest.size();
    ++lineNumber_;
    readLine(line);
    rest.remove_prefix(std::min(rest.size(), line.size() + 1));
  }
  finishLayer();
  if (!net_) fail("it describes no net");
  // The negated form also catches a sum that is not a number.
  if (!(std::abs(totalPower_) <= std::numeric_limits<float>::max())) fail("the total power is too large");
  net_->setTotalPower(static_cast<float>(totalPower_));
  net_->setText(std::move(text));
  return std::move(net_);
} catch (const std::bad_alloc&) {
  fail("it needs more memory than there is");
}

void power_map_reader::readLine(std::string_view line) {
  Fields fields(line);
  // A new Fields has at least one field, even for an empty line, so there is always something to
  // dereference. Words are compared whole, which tells "Layer" from "Layer:", and a line with an
  // unknown word is skipped.
  const std::string_view name = *fields.next(' ');
  for (const Keyword& keyword : keywords) {
    if (keyword.name == name) return (this->*keyword.act)(fields);
  }
}

// A second net in a file replaces the first one with all that was read for it.
void power_map_reader::readNet(Fields fields) {
  net_ = std::make_unique<net>(std::string(unquote(fields.next(',').value_or(""))));
  totalPower_ = 0;
  openLayer_.reset();
  cells_.clear();
}

void power_map_reader::readLayerCount(Fields fields) {
  const std::int64_t count = toInteger(fields.value());
  // The allowance starts at the file's size in bytes and is shared by all counts in the file: of
  // 1,000, a first count of 600 leaves 400 for later ones.
  if (count < 0 || static_cast<std::uint64_t>(count) > possibleLayers_) failInLine("there cannot be so many layers");
  possibleLayers_ -= static_cast<std::size_t>(count);
  currentNet().setLayerCount(static_cast<std::size_t>(count));
}

void power_map_reader::readLayerDefinition(Fields fields) {
  const std::int64_t index = toInteger(nextField(fields));
  const std::string_view name = unquote(nextField(fields));
  const float position = toFloat(nextField(fields)), thickness = toFloat(nextField(fields));
  // A negative index becomes a huge unsigned one, which names no slot and is refused; the message
  // still shows it with its sign.
  if (!currentNet().setLayer(static_cast<std::size_t>(index), std::string(name), position, thickness)) {
    failInLine("the layer count leaves no place for layer " + std::to_string(index));
  }
}

void power_map_reader::readDx(Fields fields) {
  dx_ = toFloat(fields.value());
  faces_.setDx(dx_ * metresPerInch);
}

void power_map_reader::readDy(Fields fields) {
  dy_ = toFloat(fields.value());
  faces_.setDy(dy_ * metresPerInch);
}

void power_map_reader::readNy(Fields fields) {
  const std::int64_t ny = toInteger(fields.value());
  // Limiting the larger side first keeps the product within 64 bits, at most 10^9 times 10^9. A
  // grid of 40,000 by 30,000 would have 1.2 * 10^9 cells and is refused, while a side of zero
  // passes.
  const auto [fewer, more] = std::minmax({nx_, ny});
  if (fewer < 0 || more > maximumCells || fewer * more > maximumCells) failInLine("the grid cannot have so many cells");
  // The offsets, Dx, Dy and N_x must therefore stand before N_y: a later one does not reach the
  // net unless another N_y follows.
  currentNet().setGrid(xOffset_, yOffset_, dx_, dy_, static_cast<std::uint64_t>(nx_), static_cast<std::uint64_t>(ny));
}

void power_map_reader::readVia(Fields fields) {
  const std::int64_t start = toInteger(nextField(fields)), end = toInteger(nextField(fields));
  const float x = toFloat(nextField(fields)), y = toFloat(nextField(fields));
  const float diameter = toFloat(nextField(fields)), power = toFloat(nextField(fields));
  // The seventh field is passed over unread. The plating after it may be missing and then counts
  // as zero; the six fields before are required.
  fields.next(',');
  const float plating = toFloat(fields.next(',').value_or(""));
  if (!currentNet().addVia(static_cast<std::size_t>(start), static_cast<std::size_t>(end), x, y, diameter, power,
                           plating)) {
    failInLine("the via joins layers that are not defined");
  }
  totalPower_ += power;
}

void power_map_reader::readLayerStart(Fields fields) {
  // This must come before `openLayer_` changes, or the powers gathered so far would go to the new
  // layer. While no layer is open it does nothing, so rows from before the first block stay in the
  // list.
  finishLayer();
  const std::int64_t index = toInteger(fields.value());
  if (!currentNet().getLayer(static_cast<std::size_t>(index))) {
    failInLine("layer " + std::to_string(index) + " is not defined");
  }
  openLayer_ = static_cast<std::size_t>(index);
}

void power_map_reader::readRow(Fields fields) {
  currentNet();  // to which the powers count
  const auto row = static_cast<std::uint64_t>(toInteger(fields.next(':').value_or("")));
  if (cells_.empty()) makeRoom();
  for (std::uint64_t column = 0; const auto field = fields.next(','); ++column) {
    const double power = toDouble(*field);
    // A zero takes up a column but makes no cell: "Row 3: 0,5,,2" stores 5 in column 1 and 2 in
    // column 3.
    if (power == 0) continue;
    totalPower_ += power;
    cells_.push_back({row, column, power});
  }
}

// For as many cells as the grid has, or the rest of the file can name: a list that grows is copied again and again.
void power_map_reader::makeRoom() {
  constexpr std::size_t shortestValue = 2;  // with its comma
  const std::size_t before = cells_.capacity();
  // With a million grid cells and 600,000 bytes left, there is room for 300,000. The list is empty
  // when readRow calls this, so a larger block of memory costs no copying.
  cells_.reserve(std::min<std::uint64_t>(net_->getNx() * net_->getNy(), unread_ / shortestValue));
  if (cells_.capacity() > before) useLargePages(cells_.data(), cells_.capacity() * sizeof(cell_value));
}

// Hands the cells of the open power block to its layer, each once and in order, whatever the order of the rows was.
void power_map_reader::finishLayer() {
  if (!openLayer_) return;
  layer* const target = net_->getLayer(*openLayer_);
  if (!target) fail("layer " + std::to_string(*openLayer_) + " is removed while its powers are read");

  const auto place = [](const cell_value& cell) { return std::tie(cell.row, cell.column); };
  const auto before = [&](const cell_value& a, const cell_value& b) { return place(a) < place(b); };
  // The merging below needs equal places side by side; rows that are already in order cost only
  // the check.
  if (!std::is_sorted(cells_.begin(), cells_.end(), before)) std::sort(cells_.begin(), cells_.end(), before);

  const std::uint64_t rows = net_->getNy(), columns = net_->getNx();
  faces_.resize(rows, columns);
  std::size_t count = 0;  // of the cells that are merged, at the front of the list
  for (const cell_value& cell : cells_) {
    if (cell.row >= rows || cell.column >= columns) {
      fail("layer \"" + target->getName() + "\" has a power outside the grid, in row " +
           std::to_string(static_cast<std::int64_t>(cell.row)) + ", column " + std::to_string(cell.column));
    }
    // Powers for the same place add up: 5 and 3 in row 2, column 1 become one cell of 8, marked
    // once. `count` never passes the cell being read, so packing the list in place overwrites
    // nothing that is still needed.
    if (count > 0 && place(cells_[count - 1]) == place(cell)) {
      cells_[count - 1].value += cell.value;
    } else {
      cells_[count++] = cell;
      faces_.markCell(cell.row, cell.column);
    }
  }
  cells_.resize(count);
  // The list moves on with its capacity, so one that fills less than half of it asks for a smaller
  // block first: 100,000 cells in room for 300,000 do, 200,000 do not.
  if (count < cells_.capacity() / 2) cells_.shrink_to_fit();
  target->traceOutlines(faces_);
  target->setCells(std::exchange(cells_, {}), rows, columns);
  openLayer_.reset();
}

net& power_map_reader::currentNet() const {
  if (!net_) failInLine("no net has been named yet");
  return *net_;
}

std::string_view power_map_reader::nextField(Fields& fields) const {
  const auto field = fields.next(',');
  if (!field) failInLine("a field is missing");
  return *field;
}

std::int64_t power_map_reader::toInteger(std::string_view text) const {
  const auto number = leadingInteger(text);
  // Text without a number counts as zero, but digits that exceed the type stop the reading instead
  // of passing as zero.
  if (!number && hasDigits(text)) failInLine("a number is too large");
  return number.value_or(0);
}

double power_map_reader::toDouble(std::string_view text) const {
  const auto number = leadingDouble(text);
  if (!number && hasDigits(text)) failInLine("a number is too large");
  return number.value_or(0);
}

float power_map_reader::toFloat(std::string_view text) const {
  const double number = toDouble(text);
  if (std::abs(number) > std::numeric_limits<float>::max()) failInLine("a number is too large");
  return static_cast<float>(number);
}

void power_map_reader::fail(const std::string& problem) const {
  throw QXPMReadException("Cannot use file: " + fileName_ + ": " + problem);
}

void power_map_reader::failInLine(const std::string& problem) const {
  fail("line " + std::to_string(lineNumber_) + ": " + problem);
}

bool power_map_reader::checkFormat() const {
  std::ifstream in = openFile(fileName_);
  std::string line;  // the first characters of it; the rest may be of any length
  const auto nextLine = [&] {
    line.clear();
    char c = 0;
    while (line.size() < 64 && in.get(c) && c != '\n') line += c;
    // A line of 64 characters or more is cut and its rest skipped here. After a newline nothing
    // may be skipped, or the following line would be lost.
    if (c != '\n') in.ignore(std::numeric_limits<std::streamsize>::max(), '\n');
  };
  const auto nextBegins = [&](std::string_view keyword) {
    nextLine();
    return line.starts_with(keyword);
  };

  if (!nextBegins("Net") || !nextBegins("LayerCount")) return false;
  constexpr std::string_view beforeCount = "LayerCount = ";
  std::int64_t layers =
      leadingInteger(std::string_view(line).substr(std::min(beforeCount.size(), line.size()))).value_or(0);
  if (layers < 1) return false;
  for (; layers > 0 && in; --layers) nextLine();
  // Each test consumes one line, so the six must follow one another in this order.
  return std::ranges::all_of(std::initializer_list<std::string_view>{"X_offset", "Y_offset", "Dx", "Dy", "N_x", "N_y"},
                             nextBegins);
}

}  // namespace qx
