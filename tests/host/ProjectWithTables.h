// A project with a table of every kind whose rows users add, change and delete, and what a random user does to it.
#pragma once

#include <gtest/gtest.h>

#include <random>
#include <string>
#include <vector>

#include "commands/CommandManager.h"
#include "data/EnumValue.h"
#include "data/ListedChoice.h"
#include "data/StringProperty.h"
#include "host/HeadlessHost.h"
#include "host/stored/ModelText.h"
#include "host/stored/ProjectText.h"
#include "support/ScriptRun.h"

// A test calls prepare itself, since it is not a SetUp override. After that it can send edits
// through run, with values from textFor, and compare the texts that state gives before and after.
struct ProjectWithTables : testing::Test {
  HeadlessHost host;
  // Holds on to the host from its construction, so host has to be declared above it.
  zyncmd::CommandManager commands{host};
  // The fixed seed gives each test the same sequence, as the fixture is built anew for each one.
  // An added or dropped draw shifts all later choices.
  std::mt19937 random{3};
  std::string last;

  // From 0 to end - 1; end must not be 0, as the remainder would then be undefined.
  std::size_t below(std::size_t end) { return random() % end; }
  template <class List>
  const auto& oneOf(const List& list) {
    return list[below(std::size(list))];
  }
  // Whether it was done; much of what a random user tries is refused.
  bool run(const std::string& element) {
    // Kept so that a failing expectation, as in create, can show the script that was sent.
    last = element;
    return ScriptRun(commands, element).last == zynscript::Outcome::done;
  }
  // Takes the host as a parameter so that a second host can be written out and compared with this
  // one.
  static std::string state(HeadlessHost& of) { return zynscript::writeXML(writeProject({}, of.project)); }
  std::string state() { return state(host); }
  static std::string difference(const std::string& a, const std::string& b) {  // the lines in which it begins
    const auto place = std::ranges::mismatch(a, b);
    const auto lineAt = [](const std::string& text, std::size_t at) {
      // Without an earlier line break rfind gives npos, and adding 1 wraps that to 0, the start of
      // the text.
      const std::size_t start = text.rfind('\n', at) + 1;
      return text.substr(start, text.find('\n', at) - start);
    };
    const auto at = static_cast<std::size_t>(place.in1 - a.begin());
    return a == b ? "" : lineAt(a, at) + " became " + lineAt(b, at);
  }

  // The kind of the cell decides the text: one of its offered choices, an enum name, a short
  // string or a number. Without choices it is empty.
  std::string textFor(const zyndata::Property& cell) {
    if (auto* const choice = dynamic_cast<const zyndata::AbstractNameChoiceProperty*>(&cell)) {
      std::uint64_t index;
      std::vector<std::string> names;
      return choice->getChoices(index, names) && !names.empty() ? oneOf(names) : "";
    }
    if (auto* const choice = dynamic_cast<const zyndata::EnumValue*>(&cell)) {
      const zyndata::ValueList& list = choice->getValueList();
      return list.empty() ? "" : oneOf(list).name;
    }
    // One of only nine strings, f0 to f8, so repeated values are likely.
    if (dynamic_cast<const zyndata::StringProperty*>(&cell)) return "f" + std::to_string(below(9));
    // From 1 to 90, so never zero or negative.
    return std::to_string(1 + below(90));
  }
  static std::string named(const std::string& kind, const std::string& name) {
    return '<' + kind + "_name name=\"" + name + "\"/>";
  }
  // The new object is looked up by made, the name it has on creation. Renaming it at once leaves
  // that name free for the next of its type, as with the four network nodes in prepare.
  void create(const std::string& type, const std::string& parent, const std::string& made, const std::string& name) {
    EXPECT_TRUE(run("<create_geometry geometry_type=\"" + type + "\"><source_geometry name=\"" + parent +
                    "\"/></create_geometry><rename_geometry new_name=\"" + name + "\">" + named("geometry", made) +
                    "</rename_geometry>"))
        << last;
  }
  // Unlike create, this expects nothing of the outcome, so a refused setting does not fail the
  // test.
  void set(const std::string& object, const std::string& setting, const std::string& value) {
    run("<modify_geometry property_name=\"" + setting + "\" new_value=\"" + value + "\">" + named("geometry", object) +
        "</modify_geometry>");
  }

  // Parents come before their children, and attributes before what refers to them by name.
  void prepare() {
    create("network_assembly", "Root Assembly", "Network Assembly", "Network");
    for (const char* const node : {"A", "B", "C", "D"}) create("network_node", "Network", "Network Node", node);
    create("network", "Root Assembly", "Compact Component", "Package");
    set("Package", "modelType", "generalModel");
    create("die", "Root Assembly", "Die", "Silicon");
    set("Silicon", "powerDissipationType", "nonUniformDissipation");
    create("eda_board", "Root Assembly", "Board", "Main");
    create("eda_component", "Main", "Board Component", "U7");
    create("cuboid", "U7", "Block", "Chip");
    for (const char* const point : {"P1", "P2", "P3"}) create("monitor_point", "Root Assembly", "Monitor Point", point);
    create("controller", "Root Assembly", "Controller", "Governor");
    create("source", "Governor", "Source", "Heat");
    for (const char* const type : {"control", "transient"}) {
      run(std::string("<create_attribute attribute_type=\"") + type + "\"/>");
    }
    for (const char* const row : {"0", "1", "2"}) {
      // The shared ending completes both the opening and the closing tags. For row 2 the script
      // adds a row and then writes 12 into column 0 of row 2; the rows get 10, 11 and 12.
      const std::string of = "_row_attribute", table = of + " property_name=\"controlFrequencyTable\"",
                        control = named("attribute", "Control");
      run("<table_create" + table + '>' + control + "</table_create" + of + "><table_modify" + table + " row=\"" + row +
          "\" column=\"0\" new_value=\"1" + row + "\">" + control + "</table_modify" + of + '>');
    }
    set("Governor", "controlAttachment", "Control");
    run(R"(<modify_attribute property_name="type" new_value="function"><attribute_name name="Transient"/></modify_attribute>
         <modify_transient_solution><overall solution_enabled="true"/></modify_transient_solution>
         <modify_solver_control property_name="transientMonitorPointStop" new_value="true"/>)");
    // Both rows get true in the first pass and false in the second, so false is the last value
    // sent.
    for (const char* const on : {"true", "false"}) {  // what a species was given once stays for the day it comes back
      for (const char* const row : {"0", "1"}) {
        run(std::string("<modify_concentration property_name=\"concentrationsTable\" column=\"2\" row=\"") + row +
            "\" new_value=\"" + on + "\"/>");
      }
      run(R"(<modify_solver_control property_name="timeUnit" new_value="min"/>)");
    }
  }
};
