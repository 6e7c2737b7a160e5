// A setting whose content is an ordered list: the save times of a transient solution, the functions of time that can be
// drawn. Each item has an id, by which the host marks those that the user has selected.
#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "data/NumericValue.h"
#include "zynssv/ZYNSerial.h"

namespace zyndata {

class TransientListener;

// How the host reads items of any kind.
class ListPropertyItemVisitor {
 public:
  virtual void visitText(const std::string&) = 0;
  virtual void visitNumber(double) = 0;

 protected:
  ~ListPropertyItemVisitor() = default;
};

class ListPropertyItem {
 public:
  ListPropertyItem() = default;
  ListPropertyItem(const ListPropertyItem&) = delete;
  ListPropertyItem& operator=(const ListPropertyItem&) = delete;
  virtual ~ListPropertyItem() = default;

  virtual void visitValue(ListPropertyItemVisitor&) const = 0;

  std::uint32_t getId() const { return id_; }
  bool isMarked() const { return marked_; }
  void setMarked(bool on) { marked_ = on; }

  static std::uint32_t nextId();  // no item gets it: ids are given once a process

 private:
  std::uint32_t id_ = nextId();
  bool marked_ = false;
};

class DoubleListPropertyItem : public ListPropertyItem {
 public:
  explicit DoubleListPropertyItem(const UnitProxy* unit) : value_(0, "", unit) {}

  Number& getValueProperty() { return value_; }
  const Number& getValueProperty() const { return value_; }
  void visitValue(ListPropertyItemVisitor&) const override;  // in the shown unit; 0 without a value

 private:
  Number value_;
};

// Stands for an object or attribute by its serial, with the name that it had when the list was filled.
class EntityListPropertyItem : public ListPropertyItem {
 public:
  EntityListPropertyItem(const ZYNSerial& serial, std::string_view name) : serial_(serial), name_(name) {}

  const ZYNSerial& getSerial() const { return serial_; }
  void visitValue(ListPropertyItemVisitor& visitor) const override { visitor.visitText(name_); }

 private:
  ZYNSerial serial_;
  std::string name_;
};

class ListProperty : public Property {
 public:
  ListProperty(unsigned id, std::string_view name) : Property(id, name, ValueType::list) {}
  ListProperty(const ListProperty&) = delete;
  ListProperty& operator=(const ListProperty&) = delete;

  std::unique_ptr<Property> clone() const override;  // a plain list without items
  bool merge(const Property&) override;              // lists are not offered for several objects

  bool getListOption() const { return listOption_; }  // for the host
  void setListOption(bool on) { listOption_ = on; }

  void appendItem(std::unique_ptr<ListPropertyItem> item) { items_.push_back(std::move(item)); }
  const std::vector<std::unique_ptr<ListPropertyItem>>& getItems() const { return items_; }
  void deleteItems() { items_.clear(); }

  void markItems(std::span<const std::uint32_t> ids);  // these and no others
  void removeMarkedItems();

 private:
  bool listOption_ = false;
  std::vector<std::unique_ptr<ListPropertyItem>> items_;
};

// The times, in seconds, at which a transient solution saves its results. All its items are `DoubleListPropertyItem`s.
class SaveTimesListProperty : public ListProperty {
 public:
  SaveTimesListProperty(unsigned id, std::string_view name, const UnitProxy* timeUnit, TransientListener* listener)
      : ListProperty(id, name), timeUnit_(timeUnit), listener_(listener) {}

  void addSaveTime(double time);
  void addSaveTimeFromText(std::string_view text);  // in the shown unit; what cannot be read becomes time 0
  void addSaveTimeIfNew(double time);
  void addSaveTimes(std::span<const double> times);     // those that are new
  bool containsSaveTime(double time) const;             // or one that is nearly equal
  void getSaveTimes(std::vector<double>& times) const;  // appends them

  TransientListener* getTransientListener() const { return listener_; }

 private:
  Number& appendTime();

  const UnitProxy* timeUnit_;
  TransientListener* listener_;
};

}  // namespace zyndata
