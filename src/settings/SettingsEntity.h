// A block of the project's settings: an entity that is its plain record. The project owns one of each. A class adds its
// list of fields and its few questions:
//
//   class PRJTurbulence : public SettingsEntity<PRJTurbulence, TurbulenceRecord, thermalAnalysis,
//                                               &ZYNVisitor::visitPRJTurbulence> {
//    public:
//     using SettingsEntity::SettingsEntity;
//     void fillDataSet(DataSet& set) {
//       if (auto* const page = fillPage<TurbulenceDataSet>(set)) page->updateVisibility();
//     }
//     void applyDataSet(DataSet& next, DataSet& previous, ModelSetupChangeRecord& changes) {
//       const auto* const page = applyPage<TurbulenceDataSet>(next, previous, changes);
//       if (page) tell(page->getListener(), &ModelSetupListener::turbulenceChanged);
//     }
//     void exchange(zyndata::Exchange& x, zyndata::DataSet& set);
//   };
//
// A record that has an `identity` gives it to the entity when it is made, and gets it back.
#pragma once

#include <cstdint>

#include "data/CodeMap.h"
#include "data/Exchange.h"
#include "files/ProductMode.h"
#include "model/PRJEntity.h"
#include "model/ZYNVisitor.h"

// The words of settings that are on when they are 1, as a field of an exchange list.
using SwitchWord = zyndata::CodeMap<0, 0, 1>;

template <class Self, class Record, uint32_t Mask, auto Visit>
class SettingsEntity : public PRJEntity {
 public:
  SettingsEntity() : SettingsEntity(Record()) {}
  explicit SettingsEntity(const Record& record) : PRJEntity(identityIn(record)), data(record) {
    setAvailabilityMask(Mask);
  }

  // Takes the values alone: serial, name and availability stay.
  void setRecord(const Record& record) { data = record; }
  Record& getRecord(Record& record) const {
    record = data;
    if constexpr (requires { record.identity; }) record.identity = getIdentity();
    return record;
  }
  void accept(ZYNVisitor& visitor) override { (visitor.*Visit)(static_cast<Self&>(*this)); }

 protected:
  // Loads a data set of the block's own class, which then has to show what fits. Any other stays as it is: null.
  template <class Page>
  Page* fillPage(zyndata::DataSet& set) {
    auto* const page = dynamic_cast<Page*>(&set);
    if (page) zyndata::fill(static_cast<Self&>(*this), set);
    return page;
  }
  // The data set to apply. Null unless both are of the block's own class: without the old one nothing could be undone.
  template <class Page>
  static Page* pageOf(zyndata::DataSet& next, zyndata::DataSet& previous) {
    return dynamic_cast<Page*>(&previous) ? dynamic_cast<Page*>(&next) : nullptr;
  }
  // Applies it, and answers null when nothing was changed. The listener has to hear of a change.
  template <class Page, class Changes>
  Page* applyPage(zyndata::DataSet& next, zyndata::DataSet& previous, Changes& changes) {
    auto* const page = pageOf<Page>(next, previous);
    return page && zyndata::apply(static_cast<Self&>(*this), next, previous, changes) ? page : nullptr;
  }
  // Tells the listener, if there is one, the record as it stands now.
  template <class Listener>
  void tell(Listener* listener, void (Listener::*changed)(const Record&)) const {
    Record record;
    if (listener) (listener->*changed)(static_cast<const Self&>(*this).getRecord(record));
  }

  Record data;  // an identity in it is the one that it came with, not the entity's own

 private:
  static EntityRecord identityIn(const Record& record) {
    if constexpr (requires { record.identity; }) {
      return record.identity;
    } else {
      return {};
    }
  }
};
