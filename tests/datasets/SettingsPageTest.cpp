#include <gtest/gtest.h>

#include "data/Exchange.h"
#include "data/NumericValue.h"
#include "datasets/SettingsPage.h"

using namespace zyndata;

namespace {

struct Listener {
  int changes = 0;
};

struct CoolingPage : SettingsPage<CoolingPage, Listener> {
  using SettingsPage::SettingsPage;
  Number flow{*this, 1, "flow"}, temperature{*this, 2, "temperature"};
  void fillPropertySheet(PropertySheet&) override { layOutPage(flow, temperature); }
};

struct Cooling {
  float flow = 0.5f, temperature = 20;

  void exchange(Exchange& x, DataSet& all) {
    auto& page = dynamic_cast<CoolingPage&>(all);
    x(page.flow, flow, 0);
    x(page.temperature, temperature, 0);
  }
  void applyDataSet(DataSet& now, DataSet& old) {
    struct Unrecorded {
      using Flag = int;
      void mark(Flag) {}
    } record;
    if (apply(*this, now, old, record)) ++dynamic_cast<CoolingPage&>(now).getListener()->changes;
  }
};

}  // namespace

TEST(SettingsPage, AppliesOneChangeTellsTheListenerOnceAndIsUndone) {
  Listener listener;
  LogicalGroup group("solver");
  const CoolingPage hosts({group, &listener});
  const auto now = hosts.clone(), old = hosts.clone(), redo = hosts.clone();
  Cooling cooling;
  fill(cooling, *now);
  cooling.applyDataSet(*now, *old);
  EXPECT_EQ(listener.changes, 0);

  auto& page = dynamic_cast<CoolingPage&>(*now);
  ASSERT_TRUE(page.flow.setValue(2));
  cooling.applyDataSet(page, *old);
  EXPECT_EQ(cooling.flow, 2);
  EXPECT_EQ(cooling.temperature, 20);
  EXPECT_EQ(listener.changes, 1);
  EXPECT_FALSE(dynamic_cast<CoolingPage&>(*old).temperature.isModified());

  cooling.applyDataSet(*old, *redo);
  EXPECT_EQ(cooling.flow, 0.5f);
  EXPECT_EQ(dynamic_cast<CoolingPage&>(*redo).flow.value, 2);
}

TEST(SettingsPage, StandsBesideOthersInTheHostsGroup) {
  LogicalGroup group("solver");
  CoolingPage first({group}), second({group});
  second.flow.setValid(false);
  PropertySheet sheet;
  first.fillPropertySheet(sheet);
  second.fillPropertySheet(sheet);
  EXPECT_EQ(std::vector(group.members.begin(), group.members.end()),
            (std::vector<Property*>{&first.flow, &first.temperature, &second.temperature}));
  EXPECT_FALSE(first.merge(second));
}
