// The rows of the text tables: fields between commas.

#include "attributes/PRJAmbientP.h"
#include "files/NumberScan.h"
#include "solution/PDECS.h"

namespace {

// Stands for a name that is absent, as opposed to one that is empty.
constexpr std::string_view noName = "NULL:";

// Builds one row without its line feed. The overloads of `add` flatten arrays, lists and vectors
// into single fields, in the order that `RowFields` takes them back.
class RowText {
 public:
  template <class... Fields>
  explicit RowText(const Fields&... fields) {
    (add(fields), ...);
  }

  std::string text;

 private:
  void put(std::string_view field) {
    // The comma depends on there being text already, so the first field of a row must not be
    // empty. A later empty field keeps its place between two commas.
    if (!text.empty()) text += ',';
    text += field;
  }
  void add(std::int32_t field) { put(toString(field)); }
  void add(double field) { put(toString(field)); }
  void add(const std::string& field) { put(field); }
  void add(const ZYNSerial& field) { put(field.makeString()); }
  void add(const Vector3D& field) { add(field.x), add(field.y), add(field.z); }
  void add(const PDECS::Name& field) {
    std::string name = field.value_or(std::string(noName));
    // Fields have no quoting, so a comma or line break inside a name would shift or split the row.
    // "a,b" is therefore written, and read back, as "a b".
    for (char& c : name) {
      if (c == ',' || c == '\n' || c == '\r') c = ' ';
    }
    put(name);
  }
  template <class T, std::size_t count>
  void add(const std::array<T, count>& fields) {
    for (const T& field : fields) add(field);
  }
  // The length goes first, as the reader cannot tell otherwise where the list ends: {3, 4} becomes
  // "2,3,4". Arrays need none, their size being part of the type.
  void add(const std::vector<std::int32_t>& fields) {
    add(static_cast<std::int32_t>(fields.size()));
    for (const std::int32_t field : fields) add(field);
  }
};

// Takes fields off a line from left to right. It only views the text, so the line has to outlive
// it.
class RowFields {
 public:
  explicit RowFields(std::string_view line) : rest_(line) {}

  // Up to the first field that is missing.
  template <class... Fields>
  void take(Fields&&... fields) {
    // The fold runs in argument order and stops at the first missing field, so the targets after
    // it keep their values. A short row is no error, hence the dropped result.
    static_cast<void>((takeOne(fields) && ...));
  }

 private:
  // `atEnd_` tells an empty last field from none at all: "5," gives "5", then an empty field, then
  // nothing. An empty line still gives one empty field.
  std::optional<std::string_view> next() {
    if (atEnd_) return std::nullopt;
    const std::size_t comma = rest_.find(',');
    const std::string_view field = rest_.substr(0, comma);
    atEnd_ = comma == rest_.npos;
    rest_.remove_prefix(atEnd_ ? rest_.size() : comma + 1);
    return field;
  }
  template <class Take>
  bool withNext(const Take& take) {
    const std::optional<std::string_view> field = next();
    if (field) take(*field);
    return field.has_value();
  }

  bool takeOne(std::int32_t& to) {
    // A field that is there but holds no number gives 0; only a missing field leaves the target
    // alone.
    return withNext([&](std::string_view field) { to = static_cast<std::int32_t>(leadingInteger(field).value_or(0)); });
  }
  bool takeOne(double& to) {
    return withNext([&](std::string_view field) { to = leadingResult(field).value_or(0); });
  }
  bool takeOne(std::string& to) {
    return withNext([&](std::string_view field) { to = field; });
  }
  bool takeOne(ZYNSerial& to) {
    return withNext([&](std::string_view field) { to = ZYNSerial(field); });
  }
  bool takeOne(Vector3D& to) { return takeOne(to.x) && takeOne(to.y) && takeOne(to.z); }
  bool takeOne(PDECS::Name& to) {
    constexpr std::size_t longest = 17;
    return withNext([&](std::string_view field) {
      // Anything that begins with the marker is read as no name. Other names are cut to 17
      // characters here, though writing puts them whole.
      to = field.starts_with(noName) ? PDECS::Name() : std::string(field.substr(0, longest));
    });
  }
  template <class T, std::size_t count>
  bool takeOne(std::array<T, count>& to) {
    return std::ranges::all_of(to, [this](T& field) { return takeOne(field); });
  }
  // Without a count the old list stays. Otherwise it is replaced, and when the row ends early it
  // holds the numbers found so far. A count of zero or less gives an empty list. Growing field by
  // field keeps a wrong, large count from reserving memory.
  bool takeOne(std::vector<std::int32_t>& to) {
    std::int32_t count;
    if (!takeOne(count)) return false;
    to.clear();
    for (std::int32_t field; std::ssize(to) < count; to.push_back(field)) {
      if (!takeOne(field)) return false;
    }
    return true;
  }

  std::string_view rest_;
  bool atEnd_ = false;
};

}  // namespace

// Takes the fields in the same order as the matching `readRow`; the two lists must be changed
// together, since nothing in the row names its fields.
template <class... Fields>
bool PDECS::writeRow(Table table, const Fields&... fields) {
  return writeText(table, RowText(fields...).text + '\n');
}

// False means that no line could be read. A row that is too short still gives true, with the
// remaining targets unchanged.
template <class... Fields>
bool PDECS::readRow(Table table, Fields&&... fields) {
  std::string line;
  if (!readLine(table, line)) return false;
  RowFields(line).take(fields...);
  return true;
}

bool PDECS::writeSummary(const Summary& summary) {
  // Cached before writing, so `getSummary` gives the new numbers even when the file could not be
  // written.
  summary_ = summary;
  return openTable(Table::summary, FileMode::write) && writeText(Table::summary, RowText(summary).text) &&
         closeTable(Table::summary);
}

bool PDECS::readSummary() {
  const bool isRead = openTable(Table::summary, FileMode::read) && readRow(Table::summary, summary_);
  // Closed whatever the outcome, and the result kept beforehand, so that closing does not affect
  // the answer.
  closeTable(Table::summary);
  return isRead;
}

bool PDECS::writeInternalFace(const std::array<std::int32_t, 2>& numbers, const std::array<double, 3>& values,
                              const Vector3D& vector, const std::array<double, 2>& more) {
  return writeRow(Table::internalFaces, numbers, values, vector, more);
}

bool PDECS::readInternalFace(std::array<std::int32_t, 2>& numbers, std::array<double, 3>& values, Vector3D& vector,
                             std::array<double, 2>& more) {
  return readRow(Table::internalFaces, numbers, values, vector, more);
}

bool PDECS::writeBoundaryFace(const std::array<std::int32_t, 5>& numbers, const std::array<double, 2>& values,
                              const Vector3D& vector, const std::array<std::int32_t, 3>& more, bool flag,
                              const PRJEntity* object) {
  // The flag goes out as a letter, and a null object as an empty last field.
  return writeRow(Table::boundaryFaces, numbers, values, vector, more, std::string(flag ? "T" : "F"),
                  object ? object->getSerial().makeString() : std::string());
}

// The object keeps its value where the field is no serial.
bool PDECS::readBoundaryFace(std::array<std::int32_t, 5>& numbers, std::array<double, 2>& values, Vector3D& vector,
                             std::array<std::int32_t, 3>& more, bool& flag, ZYNSerial& object) {
  // Starting from the present flag lets it survive a row that ends before the letter.
  std::string letter = flag ? "T" : "F", serial;
  if (!readRow(Table::boundaryFaces, numbers, values, vector, more, letter, serial)) return false;
  flag = letter.starts_with('T');
  // The empty field written for a null object fails this test on its length.
  if (serial.size() == ZYNSerial::textLength) object = ZYNSerial(serial);
  return true;
}

bool PDECS::writeCell(std::int32_t index, const std::vector<std::int32_t>& list, double value,
                      const std::array<std::int32_t, 4>& numbers) {
  // The list moves all that follows it: index 7 with {4, 9} begins "7,2,4,9," and the value is
  // then the fifth field.
  return writeRow(Table::cells, index, list, value, numbers);
}

bool PDECS::readCell(std::int32_t& index, std::vector<std::int32_t>& list, double& value,
                     std::array<std::int32_t, 4>& numbers) {
  return readRow(Table::cells, index, list, value, numbers);
}

bool PDECS::readCellValues(std::int32_t& index, double& value, std::array<std::int32_t, 4>& numbers) {
  // The list has to be parsed even though it is thrown away, because its length decides where the
  // value stands.
  std::vector<std::int32_t> list;
  return readCell(index, list, value, numbers);
}

bool PDECS::writeVertex(std::int32_t index, const Vector3D& point) { return writeRow(Table::vertices, index, point); }
bool PDECS::readVertex(std::int32_t& index, Vector3D& point) { return readRow(Table::vertices, index, point); }

bool PDECS::writeVolumeProperty(std::int32_t index, const ZYNSerial& object, const std::array<std::int32_t, 2>& numbers,
                                const std::array<double, 3>& values, std::int32_t number,
                                const std::array<double, 3>& moreValues, std::int32_t lastNumber, const Name& name,
                                const ZYNSerial& other) {
  return writeRow(Table::volumeProperties, index, object, numbers, values, number, moreValues, lastNumber, name, other);
}

bool PDECS::readVolumeProperty(std::int32_t& index, ZYNSerial& object, std::array<std::int32_t, 2>& numbers,
                               std::array<double, 3>& values, std::int32_t& number, std::array<double, 3>& moreValues,
                               std::int32_t& lastNumber, Name& name, ZYNSerial& other) {
  return readRow(Table::volumeProperties, index, object, numbers, values, number, moreValues, lastNumber, name, other);
}

bool PDECS::writeSurfaceData(std::int32_t index, const std::array<double, 6>& values, bool flag, std::int32_t number) {
  // Here the flag is a 0 or 1, unlike the letter of a boundary face.
  return writeRow(Table::surfaceData, index, values, std::int32_t{flag}, number);
}

bool PDECS::readSurfaceData(std::int32_t& index, std::array<double, 6>& values, bool& flag, std::int32_t& number) {
  // Starts from the present flag, which a short row therefore keeps. A number other than 1 reads
  // as false.
  std::int32_t digit = flag;
  const bool isRead = readRow(Table::surfaceData, index, values, digit, number);
  flag = digit == 1;
  return isRead;
}

bool PDECS::writeAmbient(std::int32_t index, const PRJAmbientP* ambient, const Name& name1, const Name& name2) {
  // A null ambient gives the same answer as a failed write, so a caller that must tell them apart
  // has to test the pointer itself.
  if (!ambient) return false;
  const std::array<double, 3> values = {ambient->getTemperature(), ambient->getRadiantTemperature(), ambient->getHTC()};
  return writeRow(Table::ambients, index, values, name1, name2);
}

// Gives back the three plain numbers in the order in which `writeAmbient` took them from the
// object.
bool PDECS::readAmbient(std::int32_t& index, std::array<double, 3>& values, Name& name1, Name& name2) {
  return readRow(Table::ambients, index, values, name1, name2);
}
