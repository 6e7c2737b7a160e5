/*
 * Moves history records between memory, words of a result file and lines of text, and looks up and
 * changes their values. Each record class names its fields once, in visitFields, and the form that
 * is handed to it counts, reads or writes them; the order there is thus the layout in both kinds
 * of file. A form learns the number of slots from the record, so a record must have its final size
 * before it is read. A history keeps its values in one flat array beside its iterations, and both
 * must grow together.
 */
#include "solution/HistoryRecords.h"

#include <atomic>
#include <bit>
#include <cstring>

#include "files/NumberScan.h"
#include "solution/ResultFile.h"

namespace {

// The forms of a record, which are handed its fields one after the other.

struct WordCounter {
  std::size_t count = 0;

  void number(std::uint32_t) { ++count; }
  void code(std::uint32_t) { ++count; }
  void value(float) { ++count; }
  void flag(bool) { ++count; }
  void values(const float*, std::size_t values) { count += values; }
  void endLine() {}
};

// Knows no end: the caller must provide as many words as the visit takes.
struct WordSource {
  const std::uint32_t* next;

  void number(std::uint32_t& to) { to = *next++; }
  void code(std::uint32_t& to) { number(to); }
  void value(float& to) { to = std::bit_cast<float>(*next++); }
  void flag(bool& to) { to = *next++ != 0; }
  void values(float* to, std::size_t count) {
    // An empty array may have a null pointer, which memcpy must not get even for no bytes.
    if (count > 0) std::memcpy(to, next, count * sizeof(float));
    next += count;
  }
  void endLine() {}
};

struct WordTarget {
  std::vector<std::uint32_t>& words;

  void number(std::uint32_t word) { words.push_back(word); }
  void code(std::uint32_t code) { number(code); }
  void value(float value) { number(std::bit_cast<std::uint32_t>(value)); }
  void flag(bool flag) { number(flag); }
  void values(const float* from, std::size_t count) {
    for (std::size_t i = 0; i < count; ++i) value(from[i]);
  }
  void endLine() {}
};

// One failed write makes ok false for good, though the fields after it are still tried. The widths
// must fit those in TextSource: 1 + 13 + 2 = 16 characters for a number or value, 5 for a code, 4
// for a flag.
struct TextTarget {
  OSFile& file;
  bool ok = true;

  void number(std::uint32_t number) { note(file.printfNoFlush(" %13d |", static_cast<std::int32_t>(number))); }
  void code(std::uint32_t code) { note(file.printfNoFlush("%5d", static_cast<std::int32_t>(code))); }
  // Text keeps five significant digits, so a value can come back rounded, unlike one stored as a
  // word.
  void value(float value) { note(file.printfNoFlush(" %13.4e |", static_cast<double>(value))); }
  void flag(bool flag) { note(file.printfNoFlush(flag ? " T |" : " F |")); }
  void values(const float* from, std::size_t count) {
    PSDArray array(count);
    std::copy_n(from, count, array.data());
    note(array.write(file));
  }
  void endLine() { note(file.putCharNoFlush('\n')); }
  void note(bool written) { ok = ok && written; }
};

// After the first failure nothing more is read, and the remaining fields keep what they had.
struct TextSource {
  OSFile& file;
  bool ok = true;

  std::optional<std::string> field(std::size_t width) {
    std::string text;
    ok = ok && file.readString(text, width + 1);
    return ok ? std::optional(text) : std::nullopt;
  }
  std::optional<std::string> barred(std::size_t width) {
    std::optional<std::string> text = field(width);
    // The bar shows that the columns are still in step; a field without one ends the reading.
    ok = ok && text->find('|') != text->npos;
    return ok ? text : std::nullopt;
  }
  void number(std::uint32_t& to) {
    // A field with its bar but without a number counts as 0, not as a failure.
    if (const auto text = barred(16)) to = static_cast<std::uint32_t>(leadingInteger(*text).value_or(0));
  }
  void code(std::uint32_t& to) {
    if (const auto text = field(5)) to = static_cast<std::uint32_t>(leadingInteger(*text).value_or(0));
  }
  void value(float& to) {
    if (const auto text = barred(16)) to = static_cast<float>(leadingResult(*text).value_or(0));
  }
  void flag(bool& to) {
    if (const auto text = field(4)) to = text->find('T') != text->npos;
  }
  void values(float* to, std::size_t count) {
    PSDArray array(count);
    ok = ok && array.read(file);
    if (ok) std::copy_n(array.data(), count, to);
  }
  void endLine() {
    // Takes the line end, which would otherwise become the first character of the next record's
    // first field.
    if (ok) file.getChar();
  }
};

}  // namespace

template <class Record>
bool writeRecord(ResultWriter& file, const Record& record) {
  std::vector<std::uint32_t> words;
  WordTarget form{words};
  Record::visitFields(form, record);
  return file.words(words.data(), words.size());
}

// Counts the words from the present size of the record and fetches them all before it changes
// anything, so a failure leaves the record as it was. A monitor with 4 slots takes 1 + 3 + 4 = 8
// words, or 32 bytes.
template <class Record>
bool readRecord(ResultReader& file, Record& record) {
  WordCounter counter;
  Record::visitFields(counter, std::as_const(record));
  if (counter.count > file.bytesLeft() / sizeof(std::uint32_t)) return false;
  std::vector<std::uint32_t> words(counter.count);
  if (file.words(words.data(), words.size()) != words.size()) return false;
  WordSource form{words.data()};
  Record::visitFields(form, record);
  return true;
}

template <class Record>
bool writeRecordText(OSFile& file, const Record& record) {
  TextTarget form{file};
  Record::visitFields(form, record);
  return form.ok;
}

// Fills the record as it goes: after a failure the fields that came before it are already new.
template <class Record>
bool readRecordText(OSFile& file, Record& record) {
  TextSource form{file};
  Record::visitFields(form, record);
  return form.ok;
}

// The templates are defined only here, so each kind of record that others read or write needs its
// line below, or linking fails.
#define RECORD_FORMS(Record)                               \
  template bool writeRecord(ResultWriter&, const Record&); \
  template bool readRecord(ResultReader&, Record&);        \
  template bool writeRecordText(OSFile&, const Record&);   \
  template bool readRecordText(OSFile&, Record&)
RECORD_FORMS(PSDIteration);
RECORD_FORMS(PSDVariableList);
RECORD_FORMS(PSDMonitor);
RECORD_FORMS(PSDResidualHistory);
#undef RECORD_FORMS

// Keeps a code in one slot at most. With slots 5, 7, setting slot 1 to 5 gives 0, 5. The old slot
// must be cleared first, since it may be the same one. Code 0 empties a slot.
bool PSDVariableList::set(std::size_t slot, std::uint32_t code) {
  if (slot >= count()) return false;
  if (std::size_t old; find(code, old)) slots_[old] = 0;
  slots_[slot] = code;
  return true;
}

// Code 0 is never found, because it marks empty slots. Without a match, slot stays untouched.
bool PSDVariableList::find(std::uint32_t code, std::size_t& slot) const {
  const auto found = std::ranges::find(slots_, code);
  if (code == 0 || found == slots_.end()) return false;
  slot = static_cast<std::size_t>(found - slots_.begin());
  return true;
}

bool PSDVariableList::findFree(std::size_t& slot) const {
  const auto found = std::ranges::find(slots_, 0u);
  if (found == slots_.end()) return false;
  slot = static_cast<std::size_t>(found - slots_.begin());
  return true;
}

bool PSDCell::hasVariable(std::uint32_t code) const {
  std::size_t slot;
  return list_ && list_->find(code, slot);
}

bool PSDCell::setValue(std::uint32_t code, float value) {
  std::size_t slot;
  if (!list_ || !list_->find(code, slot)) return false;
  (*this)(slot) = value;
  return true;
}

// A missing variable and a recorded 0 look the same here; hasVariable tells them apart.
float PSDCell::getValue(std::uint32_t code) const {
  std::size_t slot;
  return list_ && list_->find(code, slot) ? (*this)(slot) : 0;
}

void PSDMonitor::takeNextPointNumber() {
  // Atomic, so that threads that ask at the same time get different numbers.
  static std::atomic<std::uint32_t> next = 0;
  pointNumber_ = next++;
}

// Relies on the order in which the members are declared: list_, then width_, then values_. Without
// a list a record has one value. The width stays fixed, even when setVariableList brings another
// list.
PSDResidualHistory::PSDResidualHistory(SharedVariableList list, std::size_t count)
    : list_(std::move(list)), width_(list_ ? list_->count() : 1), values_(count * width_), iterations_(count) {}

float PSDResidualHistory::getValue(std::size_t record, std::uint32_t code) const {
  std::size_t slot;
  // A list set later can have more slots than the records have values, hence the check against the
  // width. With 3 values a record, slot 1 of record 2 is at 2 * 3 + 1 = 7.
  return record < getCount() && list_ && list_->find(code, slot) && slot < width_ ? values_[record * width_ + slot] : 0;
}

std::optional<PSDCell> PSDResidualHistory::makeCell(std::size_t record) const {
  if (record >= getCount()) return std::nullopt;
  PSDCell cell = list_ ? PSDCell(list_) : PSDCell(width_);
  // The cell is as long as the list, which need not be the width, so only what both have is
  // copied.
  std::copy_n(values_.data() + record * width_, std::min(width_, cell.size()), cell.data());
  return cell;
}

std::optional<PSDIteration> PSDResidualHistory::makeIteration(std::size_t record) const {
  return record < getCount() ? std::optional(iterations_[record]) : std::nullopt;
}

std::optional<PSDArray> PSDResidualHistory::makeColumn(std::size_t slot) const {
  if (getCount() == 0 || slot >= width_) return std::nullopt;
  PSDArray column(getCount());
  for (std::size_t i = 0; i < getCount(); ++i) column(i) = values_[i * width_ + slot];
  return column;
}

template <class Matches>
std::optional<PSDResidualHistory::FindResult> PSDResidualHistory::findFirst(const Matches& matches) const {
  const auto found = std::ranges::find_if(iterations_, matches);
  if (found == iterations_.end()) return std::nullopt;
  // The cell is there for certain, since the index comes from iterations_ itself.
  return FindResult{*found, *makeCell(static_cast<std::size_t>(found - iterations_.begin()))};
}

std::optional<PSDResidualHistory::FindResult> PSDResidualHistory::findByTime(float time) const {
  // Compares exactly, without the tolerance that PSDIteration has for equal times.
  return findFirst([time](const PSDIteration& record) { return record.getTime() == time; });
}

std::optional<PSDResidualHistory::FindResult> PSDResidualHistory::findByIteration(std::uint32_t iteration) const {
  return findFirst([iteration](const PSDIteration& record) { return record.getIteration() == iteration; });
}

void PSDResidualHistory::setCell(std::size_t record, const PSDArray& values) {
  if (record < getCount()) std::copy_n(values.data(), std::min(width_, values.size()), &values_[record * width_]);
}

void PSDResidualHistory::setColumn(std::size_t slot, const PSDArray& values) {
  // A column that is too long is refused as a whole; a shorter one leaves the later records as
  // they are.
  if (slot >= width_ || values.size() > getCount()) return;
  for (std::size_t i = 0; i < values.size(); ++i) values_[i * width_ + slot] = values(i);
}

void PSDResidualHistory::setIterationRecord(std::size_t record, const PSDIteration& iteration) {
  if (record < getCount()) iterations_[record] = iteration;
}

void PSDResidualHistory::append(const PSDIteration& iteration, const PSDArray& values) {
  // Must come before setCell, which takes the new record's index from this count. Slots for which
  // no value was given stay 0 from the resize.
  iterations_.push_back(iteration);
  values_.resize(values_.size() + width_);
  setCell(getCount() - 1, values);
}

void PSDResidualHistory::append(const std::uint32_t* words) {
  WordSource form{words};
  // Moves the form on by the three words of the iteration, so that the values are read from behind
  // them.
  PSDIteration::visitFields(form, iterations_.emplace_back());
  values_.resize(values_.size() + width_);
  form.values(values_.data() + values_.size() - width_, width_);
}

void PSDResidualHistory::readAll(ResultReader& file) {
  // With 5 values a record takes 8 words, or 32 bytes, so 100 bytes left make room for 3 more. The
  // count only saves reallocations; append does the growing.
  const std::size_t count = getCount() + file.bytesLeft() / (getWordCount() * sizeof(std::uint32_t));
  values_.reserve(count * width_);
  iterations_.reserve(count);
  file.records(getWordCount(), [this](const std::uint32_t* words) { append(words); });
}
