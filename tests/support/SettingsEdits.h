// Changes every setting of a page in turn and takes each change back, as a user would with edit, undo and redo.
#pragma once

#include <gtest/gtest.h>

#include <memory>
#include <vector>

#include "data/DynamicEnumProperty.h"
#include "data/Value.h"

// Another value than the one that the setting holds. False for kinds that are no single value.
inline bool changeValue(zyndata::Property& setting) {
  using namespace zyndata;
  if (auto* const s = dynamic_cast<Switch*>(&setting)) return s->setStoredValue(!s->value), true;
  if (auto* const n = dynamic_cast<Value<double>*>(&setting)) return n->setStoredValue(n->value + 1.25), true;
  if (auto* const n = dynamic_cast<Value<int>*>(&setting)) return n->setStoredValue(n->value + 1), true;
  if (auto* const e = dynamic_cast<DynamicEnumProperty*>(&setting)) {
    return e->setStoredValue(e->codeAt(e->value == 0 ? 1 : 0)), true;
  }
  if (auto* const e = dynamic_cast<EnumValue*>(&setting)) return e->setStoredValue(e->value == 0 ? 1 : 0), true;
  return false;
}

// `make` gives a fresh page, `fill(page)` loads it, `apply(next, previous)` gives it to the model. `read` answers all
// that the model holds, `told` how often the listener has been called. Answers how many settings the model takes.
template <class Make, class Fill, class Apply, class Read>
int countUndoneEdits(Make make, Fill fill, Apply apply, Read read, const int& told) {
  int taken = 0;
  const auto start = read();
  std::vector<zyndata::Property*> settings;
  make()->getProperties(settings);
  for (std::size_t i = 0; i < settings.size(); ++i) {
    const auto next = make(), previous = make(), redo = make(), again = make();
    fill(*next);
    std::vector<zyndata::Property*> own;
    next->getProperties(own);
    const int before = told;
    if (!own[i]->valid || !changeValue(*own[i])) continue;
    SCOPED_TRACE(own[i]->key.name);
    apply(*next, *previous);
    if (told == before) {
      EXPECT_EQ(read(), start);
      continue;
    }
    ++taken;
    const auto changed = read();
    apply(*previous, *redo);
    EXPECT_EQ(read(), start);
    apply(*redo, *again);
    EXPECT_EQ(read(), changed);
    apply(*again, *make());
    EXPECT_EQ(read(), start);
    EXPECT_EQ(told, before + 4);
  }
  return taken;
}
