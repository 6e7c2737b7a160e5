// A host's observer that notes what it hears: "added Steel", one entry a call.
#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "attributes/PRJProperty.h"
#include "data/DataChangeRecord.h"
#include "model/PRJTransfObj.h"
#include "project/ProjectObserver.h"

// Turns each callback into one line of text, so that a test can compare what happened, and in
// which order, with a list of strings. Callbacks about an object or attribute go through note,
// which adds the entity's name; those about settings append fixed text. Callbacks that bring a
// change record also copy it to changes, where the next one overwrites it. Calling take between
// steps separates what each step caused.
class RecordingObserver : public ProjectObserver {
 public:
  void objectAdded(PRJTransfObj& object) override { note("object added", object); }
  void objectRemoved(PRJTransfObj& object) override { note("object removed", object); }
  void objectChanging(PRJTransfObj& object) override { note("object changing", object); }
  void objectModified(PRJTransfObj& object, const Record& r) override { note("object modified", object), changes = r; }
  void objectDisplayChanged(PRJTransfObj& object, const Record& r) override {
    note("display changed", object), changes = r;
  }
  // The second object is not noted, so the entry tells only what was moved.
  void objectReparented(PRJTransfObj& object, PRJTransfObj&) override { note("object reparented", object); }
  void objectUpdated(PRJTransfObj& object) override { note("object updated", object); }
  void objectAttributesChanged(PRJTransfObj& object, const Record& r) override {
    note("object attributes changed", object), changes = r;
  }
  void networkNodeRemoving(PRJTransfObj& part, uint32_t) override { note("network node removing", part); }
  void networkLinkChanging(PRJTransfObj& part, const NetworkLinkSpec&) override { note("network link changing", part); }
  void networkChanged(PRJTransfObj& part) override { note("network changed", part); }
  void dieSourcesClearing(PRJTransfObj& die) override { note("die sources clearing", die); }
  void attributeAdded(PRJProperty& attribute) override { note("added", attribute); }
  void attributeRemoving(PRJProperty& attribute) override { note("removing", attribute); }
  void attributeRecordChanged(PRJProperty& attribute, const Record& r) override {
    note("changed", attribute), changes = r;
  }
  // The comma discards the result of emplace_back and returns answer, which a test can set
  // beforehand.
  int modelSettingsChanged() override { return heard.emplace_back("model settings changed"), answer; }
  int solverControlsChanged() override { return heard.emplace_back("solver controls changed"), answer; }
  void timeSettingsChanged(TimeSettings kind) override {
    // The kind is noted as its number, so a kind of value 1 gives "time settings changed 1".
    heard.push_back("time settings changed " + std::to_string(kind));
  }
  void monitorRemoved(const zynserial&) override { heard.emplace_back("monitor removed"); }
  void gridSmoothingChanged() override { heard.emplace_back("grid smoothing changed"); }

  // Empties heard but leaves changes as it was.
  std::vector<std::string> take() { return std::exchange(heard, {}); }  // what was heard since the last call

  std::vector<std::string> heard;
  zyndata::DataChangeRecord changes;  // of the last call that brought one
  int answer = 1;                     // to a change of settings

 private:
  // The name is copied at the time of the call, so an entry stays valid when the entity is later
  // renamed or destroyed.
  void note(std::string_view what, const PRJEntity& entity) {
    heard.push_back(std::string(what) + ' ' + entity.getName());
  }
};
