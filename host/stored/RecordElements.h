// Plain records as elements, by the names of their fields. What a field holds otherwise than the record's initialisers
// stands there, to the last bit; what it refers to is named by its serial.
//
//   <record density="8930" conductivity="385"/>
//   <table name="curve"><row x="20" y="0.6"/><row x="90" y="0.4"/></table>
#pragma once

#include <functional>
#include <map>
#include <string>

#include "StoredValues.h"
#include "zynscript/XMLNode.h"

// What stands for the serials of a file.
struct FileEntities {
  std::function<Interface::IProperty*(const ZYNSerial&)> findAttribute;  // null: there is none
  std::function<ZYNSerial(const ZYNSerial&)> findObject;
};

// Writes a holder's lists (PRJEntity::exchangeRecords) as tables into its element. What a row stands for, such as a
// frequency of a control, has its name there; no other thing knows it by its serial.
class RecordWriter final : public ValueExchange {
 public:
  // Whether the element can name the attribute by its serial alone. Other things are named in full.
  using Use = std::function<bool(const EntityRecord& identity)>;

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

  void finish() const;  // all tables have been asked for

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
  std::size_t tablesRead_ = 0;
};
