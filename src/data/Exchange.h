// How an object and its data set exchange values. The object lists its fields once, each against a setting and with the
// flags that a change of it marks:
//
//   void GOPlate::exchange(Exchange& x, DataSet& all) {            // virtual: one list a class
//     if (auto* set = dynamic_cast<PlateDataSet*>(&all)) {         // a mixed selection shares a plainer one
//       x(set->holeSize, holeSize_, Change::geometry, Change::parameter);
//       x(set->holeType, Checked{holeType_, [&](int type) { return type != 2 || isThick(); }}, Change::parameter);
//       x(set->width, Access{[&] { return width(); }, [&](double w) { return setWidth(w); }}, Change::geometry);
//     }
//     GOGenericObject::exchange(x, all);                           // the rows of the base class
//   }
//
// `fill` and `apply` walk that list. Rows run in the order written, so of two for one field the last changed one wins.
// A field that depends on another stands after it. An `if` beside the rows may ask only what no row changes.
//
// A program around the library undoes an edit by applying the previous values; the host here goes by what the object
// holds. Settings that are switched off are passed over, so what does not apply for the moment is hidden instead. Of
// two rows that write one field, each has to give back the whole of it.
//
// A field may cost a walk over the model, so it is not even read while its setting is switched off (`setValid`), nor,
// to apply a data set, when it is only shown. What an object offers is therefore settled before, in the old data set
// too.
#pragma once

#include <cstdint>

#include "data/ExchangeWalk.h"

namespace zyndata {

// Loads the object's values into a data set.
template <class Object>
void fill(Object& object, DataSet& set) {
  Exchange x(Exchange::Step::load);
  object.exchange(x, set);
}

// Gives the object the changed settings of `now` and marks their flags in the record. `old`, of the object's own class,
// receives the previous value of every field that was set or came to differ, and so undoes the change when it is
// applied in its turn. Returns whether anything was changed. The record is whatever has `mark` and a type `Flag`; one
// that has `markRow` gets all marks of a row together.
template <class Object, class Record>
bool apply(Object& object, DataSet& now, DataSet& old, Record& record) {
  Exchange x(Exchange::Step::note);
  x.holdsPrevious_ = now.holdsPrevious;
  x.mark_ = [&record](std::initializer_list<std::uint64_t> flags, bool isUnit, std::optional<std::uint32_t> attached) {
    if constexpr (requires { record.markRow(flags, isUnit, attached); }) {
      record.markRow(flags, isUnit, attached);
    } else {
      for (const std::uint64_t flag : flags) record.mark(static_cast<typename Record::Flag>(flag));
    }
  };
  object.exchange(x, old);
  x.start(Exchange::Step::take);
  object.exchange(x, now);
  if (now.holdsPrevious) {  // what one field refused or moved before another had gone back
    x.start(Exchange::Step::takeAgain);
    object.exchange(x, now);
  }
  old.holdsPrevious = true;
  if (!x.anyTaken()) return false;
  x.start(Exchange::Step::keep);
  object.exchange(x, old);
  return true;
}

}  // namespace zyndata
