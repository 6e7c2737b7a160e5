// The records of a solution's history: when something was recorded, for which solver variables, and the values. A
// history keeps them as they stand in its files, one behind the other; single ones are copies.
#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <vector>

#include "solution/PSDField.h"

class ResultReader;
class ResultWriter;

class PSDIteration {
 public:
  static constexpr std::size_t wordCount = 3;  // in a file

  float getTime() const { return time_; }
  void setTime(float time) { time_ = time, hasTime_ = true; }
  bool hasTime() const { return hasTime_; }
  std::uint32_t getIteration() const { return iteration_; }
  void setIteration(std::uint32_t iteration) { iteration_ = iteration; }

  // Times count only where there are any.
  friend bool operator==(const PSDIteration& a, const PSDIteration& b) {
    return a.iteration_ == b.iteration_ && a.hasTime_ == b.hasTime_ && (!a.hasTime_ || nearlyEqual(a.time_, b.time_));
  }

  template <class Form, class Record>
  static void visitFields(Form& form, Record& record) {
    form.number(record.iteration_);
    form.value(record.time_);
    form.flag(record.hasTime_);
  }

 private:
  float time_ = 0;
  std::uint32_t iteration_ = 0;
  bool hasTime_ = false;
};

// Which solver variables are recorded, slot by slot; 0 is an empty slot. Histories and cells share the one that they
// were made with.
class PSDVariableList {
 public:
  explicit PSDVariableList(std::size_t count = 1) : slots_(count) {}

  std::size_t count() const { return slots_.size(); }
  std::uint32_t get(std::size_t slot) const { return slot < count() ? slots_[slot] : 0; }
  bool set(std::size_t slot, std::uint32_t code);  // which leaves the slot that it had
  bool find(std::uint32_t code, std::size_t& slot) const;
  bool findFree(std::size_t& slot) const;

  bool sameSlots(const PSDVariableList& other) const { return slots_ == other.slots_; }
  // Whether both are the same list, not whether they hold the same.
  friend bool operator==(const PSDVariableList& a, const PSDVariableList& b) { return &a == &b; }

  template <class Form, class Record>
  static void visitFields(Form& form, Record& record) {
    for (auto& code : record.slots_) form.code(code);
    form.endLine();
  }

 private:
  std::vector<std::uint32_t> slots_;
};
using SharedVariableList = std::shared_ptr<const PSDVariableList>;

// The values of one record, one for each slot of its list.
class PSDCell : public PSDArray {
 public:
  explicit PSDCell(std::size_t count = 1) : PSDArray(count) {}
  explicit PSDCell(SharedVariableList list) : PSDArray(list ? list->count() : 0), list_(std::move(list)) {}

  const SharedVariableList& getVariableList() const { return list_; }
  bool hasVariable(std::uint32_t code) const;
  bool setValue(std::uint32_t code, float value);
  float getValue(std::uint32_t code) const;  // 0 without the variable

 private:
  SharedVariableList list_;
};

// What was recorded at one monitor point.
class PSDMonitor : public PSDCell, public PSDIteration {
 public:
  explicit PSDMonitor(SharedVariableList list, std::int64_t userValue = 0)
      : PSDCell(std::move(list)), userValue_(userValue) {}

  std::int64_t getUserValue() const { return userValue_; }  // of the owner's
  void setUserValue(std::int64_t value) { userValue_ = value; }
  std::uint32_t getPointNumber() const { return pointNumber_; }
  void setPointNumber(std::uint32_t number) { pointNumber_ = number; }
  void takeNextPointNumber();  // counted in this process, from 0

  void setIterationRecord(const PSDIteration& iteration) { static_cast<PSDIteration&>(*this) = iteration; }
  PSDCell makeCell() const { return *this; }
  PSDIteration makeIteration() const { return *this; }

  template <class Form, class Record>
  static void visitFields(Form& form, Record& record) {
    form.number(record.pointNumber_);
    PSDIteration::visitFields(form, record);
    form.values(record.data(), record.size());
    form.endLine();
  }

 private:
  std::int64_t userValue_;
  std::uint32_t pointNumber_ = 0;
};

// Records of one kind in the order of their file: residuals, or what was recorded at one monitor point. Records and
// slots count from 0.
class PSDResidualHistory {
 public:
  struct FindResult {
    PSDIteration iteration;
    PSDCell cell;
  };

  explicit PSDResidualHistory(SharedVariableList list, std::size_t count = 0);

  std::size_t getCount() const { return iterations_.size(); }
  const SharedVariableList& getVariableList() const { return list_; }
  void setVariableList(SharedVariableList list) { list_ = std::move(list); }  // another one for the same slots

  // What is not there is 0 or nothing.
  float getValue(std::size_t record, std::uint32_t code) const;
  std::optional<PSDCell> makeCell(std::size_t record) const;
  std::optional<PSDIteration> makeIteration(std::size_t record) const;
  std::optional<PSDArray> makeColumn(std::size_t slot) const;  // a value for each record
  std::optional<FindResult> findByTime(float time) const;      // the first one, at exactly this time
  std::optional<FindResult> findByIteration(std::uint32_t iteration) const;

  // As many values as both have; a column has no more than there are records.
  void setCell(std::size_t record, const PSDArray& values);
  void setColumn(std::size_t slot, const PSDArray& values);
  void setIterationRecord(std::size_t record, const PSDIteration& iteration);
  void append(const PSDIteration& iteration, const PSDArray& values);

  // A record takes so many words of a file.
  std::size_t getWordCount() const { return PSDIteration::wordCount + width_; }
  void append(const std::uint32_t* words);
  void readAll(ResultReader& file);  // adds all whole records that are left

  template <class Form, class Record>
  static void visitFields(Form& form, Record& record) {
    for (std::size_t i = 0; i < record.getCount(); ++i) {
      PSDIteration::visitFields(form, record.iterations_[i]);
      form.values(record.values_.data() + i * record.width_, record.width_);
      form.endLine();
    }
  }

 private:
  template <class Matches>
  std::optional<FindResult> findFirst(const Matches& matches) const;

  SharedVariableList list_;
  std::size_t width_;
  std::vector<float> values_;  // record by record
  std::vector<PSDIteration> iterations_;
};

// Each of these records as words of a result file or, through a file that is open as text, as a line. They answer
// whether all was written or was there. How many values or slots there are is not in the file.
template <class Record>
bool writeRecord(ResultWriter& file, const Record& record);
template <class Record>
bool readRecord(ResultReader& file, Record& record);
template <class Record>
bool writeRecordText(OSFile& file, const Record& record);
template <class Record>
bool readRecordText(OSFile& file, Record& record);
