// A page of the project's settings: what all of it is solved with, and how. Several pages share one group of the host's
// sheet, and the host hears of what the model has taken over from each.
//
//   class GravityDataSet : public ModelSetupBase<GravityDataSet> {
//    public:
//     explicit GravityDataSet(const Host& host);
//     GravityTypeEnum gravityType{*this, 8704};
//     void fillPropertySheet(PropertySheet&) override { layOutPage(gravityType, gravityDirection); }
//   };
//
// The settings entity that fills a page and applies it tells the page's listener afterwards.
#pragma once

#include <concepts>
#include <memory>

#include "data/DataSet.h"

class ModelSetupListener;
class SolverControlListener;

namespace zyndata {

// What the host hands over. All of it outlives the page.
template <class Listener>
struct PageHost {
  LogicalGroup& group;           // the host empties it before the pages append to it
  Listener* listener = nullptr;  // may be null
  AttributeResolver* resolver = nullptr;
};

template <class Self, class Listener>
class SettingsPage : public DataSet {
 public:
  using Host = PageHost<Listener>;

  explicit SettingsPage(const Host& host) : DataSet(host.resolver), host_(host) {}

  Listener* getListener() const { return host_.listener; }
  std::unique_ptr<DataSet> clone() const override { return std::make_unique<Self>(host_); }
  bool merge(const DataSet&) override { return false; }  // there is one project

 protected:
  LogicalGroup& getGroup() const { return host_.group; }
  // Appends those of the settings that are valid.
  template <std::derived_from<Property>... P>
  void layOutPage(P&... settings) {
    append(host_.group, settings...);
  }

 private:
  Host host_;
};

template <class Self>
using ModelSetupBase = SettingsPage<Self, ModelSetupListener>;
template <class Self>
using SolverControlChildDataSet = SettingsPage<Self, SolverControlListener>;

}  // namespace zyndata
