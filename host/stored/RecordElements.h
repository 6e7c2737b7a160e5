// Plain records as elements, by the names of their fields. A field that is as the record's initialiser leaves it is not
// written; numbers are exact to the last bit, and a field that refers to something has its serial.
//
//   <record density="8930" conductivity="385"/>
//   <table name="curve"><row x="20" y="0.6"/><row x="90" y="0.4"/></table>
#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>

#include "StoredFile.h"
#include "StoredValues.h"
#include "zynscript/XMLNode.h"

// How to find what the serials in a file stand for.
struct FileEntities {
  std::function<Interface::IProperty*(const ZYNSerial&)> findAttribute;  // null: there is none
  std::function<ZYNSerial(const ZYNSerial&)> findObject;
};

// Writes a holder's lists (PRJEntity::exchangeRecords) as tables into its element. A row with an identity, such as a
// frequency of a control, is written with its name but without its serial, since nothing refers to it by that.
class RecordWriter final : public ValueExchange {
 public:
  // Answers the serial that an attribute has in the file, by which alone the element names it. None: it is no
  // attribute, and is written with its name.
  using Use = std::function<std::optional<ZYNSerial>(const EntityRecord& identity)>;

  RecordWriter(zynscript::XMLNode& element, Use use) : element_(element), use_(std::move(use)) {}

  bool isReading() const override { return false; }
  PRJEntity* find(const EntityRecord&) const override { return nullptr; }
  void exchangeRecord(std::string_view name, const RecordLayout& layout, void* record) override;  // as a child

 private:
  std::vector<std::byte> read(std::string_view, const RecordLayout&) override { return {}; }
  void write(std::string_view name, const RecordLayout& layout, std::span<const std::byte> rows) override;
  void refuse(std::string_view name) override;
  void writeFields(zynscript::XMLNode& element, const RecordLayout& layout, const std::byte* record);

  zynscript::XMLNode& element_;
  Use use_;
};

// Reads them back. Throws XMLError for what is no field, no value or no table of the holder.
class RecordReader final : public ValueExchange {
 public:
  RecordReader(const zynscript::XMLNode& element, const FileEntities& entities)
      : element_(element), entities_(entities) {}

  // Throws XMLError where the element has a record or a table that nobody has asked for, or anything else but these.
  void finish(std::initializer_list<std::string_view> others) const { refuseUnread(element_, others, read_); }

  bool isReading() const override { return true; }
  PRJEntity* find(const EntityRecord& identity) const override;
  void exchangeRecord(std::string_view name, const RecordLayout& layout, void* record) override;

 private:
  std::vector<std::byte> read(std::string_view name, const RecordLayout& layout) override;
  void write(std::string_view, const RecordLayout&, std::span<const std::byte>) override {}
  void refuse(std::string_view name) override;
  void readFields(const zynscript::XMLNode& element, const RecordLayout& layout, std::byte* record);
  template <class T>
  bool readInto(T& value, const std::string& text);
  EntityRecord readReference(const std::string& text);

  const zynscript::XMLNode& element_;
  const FileEntities& entities_;
  std::map<ZYNSerial, PRJEntity*> found_;  // what the records refer to
  std::vector<const zynscript::XMLNode*> read_;
};
