// A project with parts of all types, and edits of every kind as users make them in windows: of settings and attributes,
// moves, undo and redo.
#pragma once

#include <gtest/gtest.h>

#include <array>
#include <functional>
#include <memory>
#include <random>
#include <string>
#include <utility>
#include <vector>

#include "attributes/AttributeTypes.h"
#include "data/ListedChoice.h"
#include "host/HeadlessHost.h"
#include "project/operations/GeometryTypes.h"
#include "smartparts/GOGenericObject.h"
#include "support/SettingsEdits.h"
#include "zyncoreinterface/InterfaceTypes.h"

// An edit or move that succeeds leaves a closure in `done` and empties `undone`; goBack runs the
// last closure of one list and hands it to the other. The closures refer to the managers of the
// fixture's host, so they must not outlive it.
struct AnyEdits : testing::Test {
  HeadlessHost host;
  HostGeometryManager& geometry = host.getGuiGeometryNodeInterfaceManager();
  HostAttributeManager& attributes = host.getGuiAttributeInterfaceManager();
  PRJAssembly& root = *host.project.geometricModel.getRootAssembly();
  std::mt19937 random{1};

  std::vector<std::function<bool()>> done, undone;  // each takes its step back, and then does it again

  std::size_t any(std::size_t count) { return random() % count; }

  // What users have put into the model, without the pieces of parts.
  std::vector<PRJTransfObj*> listObjects() {
    std::vector<PRJTransfObj*> objects;
    root.appendDescendants(objects);
    // appendDescendants brings the pieces too, which the project does not list under their
    // serials.
    std::erase_if(objects, [this](auto* object) { return host.project.objects.find(object->getSerial()) != object; });
    return objects;
  }
  std::vector<GOGenericObject*> listParts() {
    std::vector<GOGenericObject*> parts;
    for (PRJTransfObj* const object : listObjects()) {
      if (auto* const part = dynamic_cast<GOGenericObject*>(object)) parts.push_back(part);
    }
    return parts;
  }

  void makeOfEachType() {
    for (int turn = 0; turn < 3; ++turn) {  // what contains a part comes before it
      for (const GeometryType& type : geometryTypes()) {
        if (type.interfaceType == zyncoreinterface::noInterfaceType || type.makeFromFile) continue;
        std::vector<PRJTransfObj*> places{&root};
        // Gathered anew for each type, since a part made a moment ago may be what this type fits
        // into. The root comes first and wins if it takes the type.
        root.appendDescendants(places);
        zyninterface::ConstructionRecords made;
        for (PRJTransfObj* const place : places) {
          const auto nodes = geometry.findByName(place->getName());
          // Once a place has filled `made`, the others are passed over. A creation that yields
          // nothing leaves it empty, and the next place is tried.
          if (made.empty() && place->canContainType(type.typeCode) && !nodes.empty()) {
            geometry.createNodes(type.interfaceType, {nodes.front()}, made, "");
          }
        }
      }
    }
  }

  void change(zyndata::Property& setting) {
    if (auto* const listed = dynamic_cast<zyndata::AbstractNameChoiceProperty*>(&setting)) {  // an attribute, a group
      std::uint64_t chosen = 0;
      std::vector<std::string> names;
      listed->getChoices(chosen, names);
      if (!names.empty()) listed->setValue(static_cast<unsigned>(any(names.size())));
    } else if (auto* const number = dynamic_cast<zyndata::Value<double>*>(&setting)) {
      // Scaling alone would leave a zero at zero, so about half of the time 1.25 is added: 4 may
      // become 4 * 0.5 + 1.25 = 3.25.
      number->setStoredValue(number->value * std::array{0.5, 0.9, 1.1, 2.0}[any(4)] + (any(2) ? 0 : 1.25));
    } else if (auto* const choice = dynamic_cast<zyndata::EnumValue*>(&setting)) {
      if (!choice->getValueList().empty()) choice->setValue(static_cast<unsigned>(any(choice->getValueList().size())));
    } else {
      changeValue(setting);
    }
  }

  template <class Manager>
  void edit(Manager& manager, zyncoreinterface::GuiInterface* node, const std::string& name = "") {
    zyncoreinterface::SelectionDependantState state;
    manager.getSelectionDependantState({node}, state);
    std::vector<zyndata::Property*> settings;
    state.getDataSet()->getProperties(settings);
    auto* const located = dynamic_cast<zyndata::LocationDataSet*>(state.getDataSet());
    if (located && !name.empty()) located->name.setStoredValue(name);
    // The same setting may be drawn more than once, and invalid ones are passed over, so between
    // none and three are changed.
    for (int i = 0; i < 3; ++i) {
      zyndata::Property& setting = *settings[any(settings.size())];
      if (setting.valid) change(setting);
    }
    // std::function needs closures that can be copied; the shared pointer lets every copy work on
    // the same kept data.
    auto kept = std::make_shared<zyncoreinterface::KeptData>();
    // A refused edit leaves no step, and what could be redone stays.
    if (!manager.setData({node}, *state.getDataSet(), *kept)) return;
    done.emplace_back([&manager, kept] {
      // setData puts back what was kept and hands out what it replaced, so the next call goes the
      // other way.
      zyncoreinterface::KeptData replaced;
      const bool isDone = manager.setData(*kept, replaced);
      *kept = std::move(replaced);
      return isDone;
    });
    undone.clear();
  }

  void move(PRJTransfObj& object, PRJTransfObj& into) {
    auto* const place = dynamic_cast<zyninterface::GuiCompositeNodeInterface*>(nodeOf(into));
    zyninterface::MoveRecords moved;
    // `into` may be no composite, or have no node, and then nothing moves.
    if (!place || !geometry.moveGeometryNodes({nodeOf(object)}, *place, -1, moved)) return;
    done.emplace_back([this, moved]() mutable {
      zyninterface::MoveRecords back;
      const bool isDone = geometry.moveGeometryNodes(moved, back);
      moved = std::move(back);
      return isDone;
    });
    undone.clear();
  }

  void goBack(std::vector<std::function<bool()>>& from, std::vector<std::function<bool()>>& to) {
    if (from.empty()) return;
    // Run before it is passed on: from then on the closure does the opposite, as the other list
    // expects.
    EXPECT_TRUE(from.back()());
    to.push_back(std::move(from.back()));
    from.pop_back();
  }

  zyncoreinterface::GuiInterface* nodeOf(const PRJTransfObj& object) {
    // Names need not be unique, so the object itself decides.
    for (auto* const node : geometry.findByName(object.getName())) {
      if (node->asGeometry()->getPrjTransfObj() == &object) return node;
    }
    return nullptr;
  }
};
