// The settings of one model object, attribute or block of solver settings. A data set declares its settings as members,
// which enter themselves here; those that several data sets need are a struct. The object fills the data set, the host
// shows and merges it, and the object applies it against an old one, which then holds what programs undo by.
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

  // Shows, hides and limits settings by the values of others. An object calls it once it has filled the data set, and
  // the host to find out why an edit had no effect: notes on that follow from this alone.
  virtual void updateVisibility() {}

  // For data sets that derive values, check them, or belong to an object that follows them.
  virtual void refresh() {}
  virtual void update() {}
  virtual bool validate() { return true; }
  virtual bool collectProblemIds(std::vector<unsigned>& /*codeOfEachRow*/) { return true; }

  bool getModeFlag() const { return modeFlag_; }
  void setModeFlag(bool on) { modeFlag_ = on; }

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
