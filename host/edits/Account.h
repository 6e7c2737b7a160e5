// All that the model holds of an object, of an attribute, or of the project's settings: the records from which it is
// stored, what only its sheet knows (`RecordExchange::ofSheet`), and what hangs on it. Accounts from before and after
// an edit tell whether it has changed anything, and what undo has to give back:
//
//   const Account before(object);
//   object.applyDataSet(next, previous, record);
//   const AccountChange change(before, Account(object));  // what differs, as it was
//   ...
//   const AccountChange redo = change.giveBack(object, find);
//
// Undo puts what differs into the account that the thing has by then, so what others have changed since stays.
#pragma once

#include <cstddef>
#include <cstdint>
#include <functional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "model/PRJEntity.h"
#include "records/RecordFields.h"

class PRJProperty;
class PRJTransfObj;

// The attribute or group of a serial; null: it is gone.
using FindEntity = std::function<PRJEntity*(const ZYNSerial& serial)>;

class Account {
 public:
  Account() = default;
  explicit Account(PRJEntity& entity) { take(entity); }
  void take(PRJEntity& entity);  // forgets what it had before

 private:
  friend class AccountChange;
  class Writer;
  class Reader;
  struct Part {
    std::string_view name;
    const RecordLayout* layout;
    std::size_t start, end;  // in the bytes
    bool isRecord;           // a single one, or else a list of rows

    std::size_t rowSize() const { return layout->initial.size(); }
    std::size_t countRows() const { return (end - start) / rowSize(); }
  };

  void add(std::string_view name, const RecordLayout& layout, std::span<const std::byte> rows, bool isRecord);
  template <class Record>
  void addRecord(std::string_view name, const Record& record);
  void addAttached(std::string_view name, const PRJEntity& holder);
  const Part* find(std::string_view name, std::size_t place = 0) const;  // looks there first
  template <class Row>
  std::vector<Row> rowsOf(std::string_view name) const;
  bool hasSame(std::string_view name, const Account& other) const;
  void replaceRows(Part& part, std::size_t first, std::size_t count, std::span<const std::byte> rows);
  void giveTo(PRJEntity& entity, const Account& present, const FindEntity& find) const;
  void giveTo(PRJTransfObj& object, const Account& present, Reader& reader) const;
  void giveTo(PRJProperty& attribute, const Account& present, Reader& reader) const;

  std::vector<Part> parts_;
  std::vector<std::byte> bytes_;
};

// What differs between two accounts of one thing, with the values of the first. Of a list that has kept its number of
// rows it holds single fields, of any other all rows from the first that differs to the last.
class AccountChange {
 public:
  AccountChange(const Account& before, const Account& now);
  bool isEmpty() const { return pieces_.empty(); }
  bool concerns(std::string_view part) const;  // such as a block of settings, by the name under which it is stored
  bool isOfUnitsAlone() const;
  std::string describe() const;  // the names of what differs
  // Gives the entity its former values. Answers the change that takes this back.
  AccountChange giveBack(PRJEntity& entity, const FindEntity& find) const;

 private:
  static constexpr int32_t wholeRows = -1;
  struct Piece {
    std::string_view part;
    const RecordLayout* layout;
    uint32_t row, countNow;  // the first row, and how many stand there now
    int32_t field;           // that differs in this row, or `wholeRows`
    uint32_t size;           // of what was there, in bytes
  };
  void addFields(const Account::Part& part, std::span<const std::byte> before, std::span<const std::byte> now);
  void addRows(const Account::Part& part, std::span<const std::byte> before, std::span<const std::byte> now);
  void putInto(Account& account) const;

  std::vector<Piece> pieces_;
  std::vector<std::byte> bytes_;  // what was there, piece by piece
};
