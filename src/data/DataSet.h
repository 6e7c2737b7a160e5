// The settings of one model object, attribute or block of solver settings. A data set declares its settings as members,
// which enter themselves here; the object fills it, the host shows and merges it, and the object applies it against an
// old one, which then holds the previous values and serves as undo data.
//
//   class PlateDataSet : public Cloned<PlateDataSet, LocationDataSet> {
//    public:
//     explicit PlateDataSet(AttributeResolver* resolver);        // in the .cpp, as are destructor and layout
//     LengthUnit holeUnit{*this, 150, "holeLengthUnit"};         // units before the numbers that use them
//     Number holeSize{*this, 151, "holeSize", holeUnit, above(0)};
//     HoleTypeEnum holeType{*this, 152};
//     LogicalGroup construction{"constructionData", "Plate"};
//     void fillPropertySheet(PropertySheet& sheet) override;     // layOut(sheet, construction, holeSize, holeType);
//   };
#pragma once

#include <concepts>
#include <cstddef>
#include <initializer_list>
#include <memory>
#include <vector>

#include "data/Property.h"
#include "data/PropertySheet.h"

namespace zyndata {

class DataSet {
 public:
  // The resolver is the host's and outlives the data set. It may be null.
  explicit DataSet(AttributeResolver* resolver = nullptr) : resolver_(resolver) {}
  DataSet(const DataSet&) = delete;
  DataSet& operator=(const DataSet&) = delete;
  virtual ~DataSet() = default;

  AttributeResolver* getAttributeResolver() const { return resolver_; }
  virtual std::unique_ptr<DataSet> clone() const = 0;  // of the same class and resolver, without values
  virtual void fillPropertySheet(PropertySheet&) = 0;

  // An id belongs to the first setting entered under it. The data set only refers to its settings.
  void addProperty(Property&);
  void registerProperty(unsigned id, Property&);
  void removeProperty(Property&);
  virtual Property* getProperty(unsigned id) const;           // null when there is none
  virtual void getProperties(std::vector<Property*>&) const;  // appends them, in the order of their ids
  bool hasSharedIds() const;                                  // some setting is not found, since another one has its id

  // Folds in the data set of a further selected object; true when the two agree in any setting.
  virtual bool merge(const DataSet& other);

  // Of all settings, embedded data sets included.
  void resetAllStates();
  virtual void setForceChangedAll(bool);
  // Of those that are valid.
  virtual void resetValidStates();
  virtual void markAllModified();

  bool isModified() const;  // whether the model is to take any value

  // For data sets that derive values, check them, or belong to an object that follows them.
  virtual void refresh() {}
  virtual void update() {}
  virtual bool validate() { return true; }
  virtual bool collectProblemIds(std::vector<unsigned>& /*codeOfEachRow*/) { return true; }

  bool getModeFlag() const { return modeFlag_; }
  void setModeFlag(bool on) { modeFlag_ = on; }

  // Whether a fresh one with the changed settings stands for this one (see ChangedSettings).
  virtual bool isReducible() const { return false; }

  bool holdsPrevious = false;  // undo data; set by `apply`

 private:
  struct Entry {
    unsigned id, order;  // the order of entering decides between equal ids
    Property* property;
  };
  const std::vector<Entry>& sorted() const;

  AttributeResolver* resolver_;
  mutable std::vector<Entry> entries_;
  mutable bool isSorted_ = true, hasSharedIds_ = false;
  unsigned entered_ = 0;
  bool modeFlag_ = false;
};

// Undo data, reduced to the settings that changed: some hundred bytes in place of the whole data set's ten thousand.
// Its numbers are in the base unit.
class ChangedSettings : public DataSet {
 public:
  explicit ChangedSettings(AttributeResolver* resolver) : DataSet(resolver) {}
  // Gives `old` itself back where it is not reducible, or a change in it cannot be copied.
  static std::unique_ptr<DataSet> of(std::unique_ptr<DataSet> old);
  // Makes a fresh data set of the same class what `old` was.
  void putInto(DataSet& fresh) const;

  std::unique_ptr<DataSet> clone() const override { return std::make_unique<ChangedSettings>(getAttributeResolver()); }
  void fillPropertySheet(PropertySheet&) override {}
  Property* getProperty(unsigned id) const override;
  void getProperties(std::vector<Property*>&) const override;

 private:
  struct Kept {
    std::size_t position;  // among all settings of the data set: embedded ones may share an id
    std::unique_ptr<Property> setting;
  };
  std::vector<Kept> changes_;
};

void appendMembers(LogicalGroup&, std::initializer_list<Property*> members);
void layOutMembers(PropertySheet&, LogicalGroup&, std::initializer_list<Property*> members);

// Appends those of the members that are valid.
template <std::derived_from<Property>... P>
void append(LogicalGroup& group, P&... members) {
  appendMembers(group, {&members...});
}

// Fills the group with those of the members that are valid, and adds it to the sheet.
template <std::derived_from<Property>... P>
void layOut(PropertySheet& sheet, LogicalGroup& group, P&... members) {
  layOutMembers(sheet, group, {&members...});
}

template <std::derived_from<Property>... P>
void show(bool shown, P&... settings) {
  (settings.setVisible(shown), ...);
}

}  // namespace zyndata
