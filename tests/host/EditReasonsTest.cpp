// What users hear of an edit that does not count: the choice that keeps the setting idle, or what stands against the
// value, in words.
#include <gmock/gmock.h>

#include <functional>
#include <map>
#include <optional>
#include <set>
#include <string>

#include "EveryEdit.h"
#include "EveryNode.h"
#include "commands/CommandManager.h"
#include "commands/SettingsDataSetCommands.h"
#include "host/edits/HeldValues.h"
#include "support/ScriptRun.h"
#include "support/TemporaryDirectory.h"

namespace {

using zyndata::Property;
using zyndata::Visibility;
using zynscript::Outcome;
using zynscript::XMLNode;

// An object, an attribute or a page of the project's settings.
struct Subject {
  std::string kind;  // as in the names of its commands
  std::function<zyndata::DataSet&()> load;
  std::optional<XMLNode> name{};  // none of a page
};

// An edit is made in a loaded data set and written down as an element, then taken back there, so
// that only the command changes the project. Its effect is read by loading the settings once more.
// tryChoices() and expectReasons() undo each command they run, which is why a sheet taken before a
// loop can still be compared with later ones.
class EditReasons : public testing::Test {
 protected:
  using Key = std::pair<std::string_view, std::string_view>;
  using Sheet = std::map<Key, std::string>;  // what each setting that it shows holds
  struct Choice {
    std::string name;
    bool isOfView;
  };

  HeadlessHost host;
  int edited = 0, refused = 0;

  // Both halves are views, and sheets are compared after later loads, so the names behind them
  // have to outlast a single load.
  static Key keyOf(const Property& setting) { return {setting.key.name, setting.key.qualifier}; }
  static std::vector<Property*> settingsOf(const Subject& subject) { return zynscript::settingsOf(subject.load()); }

  static Sheet sheetOf(const Subject& subject) {
    Sheet sheet;
    for (const Property* const setting : settingsOf(subject)) {
      // Read-only settings stay in the sheet, since they are seen too. Only invalid and hidden
      // ones are left out.
      if (!setting->valid || setting->visibility == Visibility::hidden) continue;
      const SettingValue value = valueOf(*setting);
      // Settings that share a key are joined in their order instead of the last one replacing the
      // others. Curves and rows are part of the text, so an edit of a chart or a table makes the
      // sheets differ as well.
      sheet[keyOf(*setting)] += testing::PrintToString(std::tuple(value.text, value.curves, value.rows));
    }
    return sheet;
  }

  // The element that makes a change, which is taken back in the data set.
  static std::string takeChange(const Subject& subject, Property& changed, const std::vector<Property*>& settings) {
    // Made while the setting still has its new value, because resetState() takes that back before
    // the element is written.
    zynscript::NewValueCommandArgument argument(changed, "new_value");
    argument.tellApart(settings);
    changed.resetState();
    XMLNode element("modify_" + subject.kind);
    argument.provideXMLForLog(element);
    if (subject.name) element.addChild(*subject.name);
    return zynscript::writeXML(element);
  }

  // How many values a user can choose from; none where it is no choice of one of a list.
  static unsigned countValues(const Property& setting) {
    if (!setting.valid || setting.visibility != Visibility::shown) return 0;
    if (dynamic_cast<const zyndata::Switch*>(&setting)) return 2;
    const auto* const one = dynamic_cast<const zyndata::EnumValue*>(&setting);
    // A choice of a unit counts as none, so tryChoices() makes no command for it.
    return one && one->valueType != zyndata::ValueType::unit ? static_cast<unsigned>(one->getValueList().size()) : 0;
  }
  // False: it has that value already, or is not to have it.
  static bool choose(Property& setting, unsigned place) {
    if (auto* const one = dynamic_cast<zyndata::Switch*>(&setting)) return one->value != place && one->setValue(place);
    // The cast throws for anything but a list of values. countValues() gives places only to
    // switches and such lists, so no other setting gets here.
    auto& one = dynamic_cast<zyndata::EnumValue&>(setting);
    return one.value != place && one.setValue(place);
  }

  // Gives each choice among these settings its other values, one after the other, and takes them back.
  template <class IsMeant, class Look>
  void tryChoices(const Subject& subject, IsMeant isMeant, Look look) {
    // Places in the list are kept and not pointers, as the settings are loaded anew for each try.
    // A switch at 4 and a choice of three at 7 give (4, 0), (4, 1), (7, 0), (7, 1) and (7, 2). Two
    // of these are the present values, which choose() turns down, so at most three commands are
    // run.
    std::vector<std::pair<std::size_t, unsigned>> values;
    const std::vector<Property*> all = settingsOf(subject);
    for (std::size_t i = 0; i < all.size(); ++i) {
      const unsigned count = isMeant(*all[i]) ? countValues(*all[i]) : 0;
      for (unsigned place = 0; place < count; ++place) values.emplace_back(i, place);
    }
    for (const auto& [i, place] : values) {
      const std::vector<Property*> settings = settingsOf(subject);
      Property& choice = *settings.at(i);
      if (!choose(choice, place)) continue;
      const Choice made{std::string(choice.key.name), choice.isOfView};
      const std::string element = takeChange(subject, choice, settings);
      // With a manager for each try, undo() has just this one command to take back. A try within
      // look() has a manager of its own and is undone before look() returns.
      zyncmd::CommandManager commands{host};
      if (ScriptRun(commands, element).last == Outcome::done) look(made);
      commands.undo();
    }
  }

  // The choices that show a setting with another value, or else those that show a further choice which does. Where one
  // only tells what is on show, the setting counts all the same, and the further choice is the reason: "" for none.
  std::map<Key, std::set<std::string>> findReasons(const Subject& subject) {
    std::map<Key, std::set<std::string>> direct, indirect;
    // Taken once, before any choice is made. Both levels of tries compare with it, so what the
    // first choice has shown still counts as new at the second.
    const Sheet before = sheetOf(subject);
    const auto note = [&](auto& reasons, const std::string& name) {
      for (const auto& [key, value] : sheetOf(subject)) {
        if (!before.contains(key)) reasons[key].insert(name);
      }
    };
    tryChoices(
        subject, [&](const Property& setting) { return before.contains(keyOf(setting)); },
        [&](const Choice& choice) {
          // The second level runs within look(), while the first choice is still in force, and
          // tries only choices that were not on the sheet before it. If A shows B and B shows C,
          // the reason for both B and C is A. If A is of the view, B gets "" and C gets B.
          note(direct, choice.isOfView ? "" : choice.name);
          tryChoices(
              subject, [&](const Property& setting) { return !before.contains(keyOf(setting)); },
              [&](const Choice& further) { note(indirect, choice.isOfView ? further.name : choice.name); });
        });
    // merge() moves only keys that are missing in the target, so an indirect reason is used just
    // where no single choice shows the setting.
    direct.merge(indirect);
    return direct;
  }

  // Whether it is seen where the user looks at another variable, or the like.
  bool isOnAnotherSheet(const Subject& subject, const Key& key) {
    bool isFound = false;
    tryChoices(
        subject, [](const Property& setting) { return setting.isOfView; },
        [&](const Choice&) { isFound = isFound || sheetOf(subject).contains(key); });
    return isFound;
  }

  // Such a value could not be entered if the sheet showed the setting.
  static bool isRefusedAnyway(const std::string& reason) {
    constexpr std::string_view words[] = {"cannot be", "has no single value", "takes no more rows",
                                          "no table is named"};
    return std::ranges::any_of(words, [&](auto one) { return reason.find(one) != std::string::npos; });
  }

  // A value that something else rules out.
  struct Refusal {
    // Takes the setting as an argument, because the one in which the refusal was found may be gone
    // after the next load.
    std::function<void(Property&)> enter;
    std::string key, words;  // of the reason
  };
  static std::vector<Refusal> findRefusals(const Property& setting) {
    std::vector<Refusal> refusals;
    const auto add = [&](const zyndata::Reason& reason, auto enter) {
      refusals.push_back({enter, std::string(reason), std::string(reason.words)});
    };
    if (const auto* const choice = dynamic_cast<const zyndata::EnumValue*>(&setting)) {
      for (unsigned i = 0; const zyndata::EnumValueEntry& entry : choice->getValueList()) {
        const auto enter = [i](Property& asked) { dynamic_cast<zyndata::EnumValue&>(asked).setValue(i); };
        if (!entry.available) add(entry.unavailableReason, enter);
        // Counts the available entries too, as i has to be the place in the whole list that
        // setValue() expects.
        ++i;
      }
    }
    const auto* const number = dynamic_cast<const zyndata::Number*>(&setting);
    for (const bool isUpper : {true, false}) {
      if (!number) break;
      const zyndata::Reason& reason = isUpper ? number->limits.upperText : number->limits.lowerText;
      // An upper limit of 100 gives 150, a lower one of 10 gives 5. A lower limit of 0 gives 0,
      // and one of -10 gives -5, which is above it; accepts() below sorts out such values that do
      // not break the limit.
      const double value = isUpper ? 1.5 * number->limits.upper : 0.5 * number->limits.lower;
      const auto enter = [value](Property& asked) { dynamic_cast<zyndata::Number&>(asked).setStoredValue(value); };
      if (!reason.words.empty() && !number->limits.accepts(value)) add(reason, enter);
    }
    return refusals;
  }

  void expectWords(const Subject& subject) {
    for (std::size_t i = 0; i < settingsOf(subject).size(); ++i) {
      const Property& known = *settingsOf(subject).at(i);
      if (!known.valid || known.visibility == Visibility::readOnly) continue;
      // The refusals are all found before the first value is entered, and hold copies of their
      // texts. The setting known is not used after that, as the body loads the settings again.
      for (const auto& [enter, key, words] : findRefusals(known)) {
        const std::vector<Property*> settings = settingsOf(subject);
        enter(*settings.at(i));
        const std::string element = takeChange(subject, *settings.at(i), settings);
        // expectWords() runs after every choice that succeeds, and most elements would come up
        // again and again. The words are part of the entry, so the same element is asked once more
        // where another reason stands against it.
        if (!asked_.insert(element + words).second) continue;
        SCOPED_TRACE(element);
        zyncmd::CommandManager commands{host};
        const ScriptRun run(commands, element);
        EXPECT_NE(run.last, Outcome::done);
        EXPECT_THAT(run.reason, testing::HasSubstr(words));
        // Where the key differs from the words, the user must get the words and not the key. An
        // empty key, or one that is the same as the words, leaves nothing to tell apart.
        EXPECT_TRUE(key.empty() || key == words || run.reason.find(key) == std::string::npos) << run.reason;
        ++refused;
      }
    }
  }

  void expectReasons(const Subject& subject) {
    tryChoices(
        subject, [](const Property&) { return true; }, [&](const Choice&) { expectWords(subject); });
    const EveryEdit edits(subject.kind);
    const Sheet before = sheetOf(subject);
    std::map<Key, std::set<std::string>> reasons = findReasons(subject);
    for (std::size_t i = 0; i < settingsOf(subject).size(); ++i) {
      const std::vector<Property*> settings = settingsOf(subject);
      Property& setting = *settings.at(i);
      const Key key = keyOf(setting);
      if (!setting.valid || setting.visibility != Visibility::hidden || setting.isOfView) continue;
      auto* const number = dynamic_cast<zyndata::Number*>(&setting);
      // Read before change() gives the setting another value, so that the half is taken of the
      // original: 8 becomes 4, and not half of the changed number.
      const double value = number ? number->value : 0;
      XMLNode change = edits.change(setting, 0);
      if (change.getName().empty()) continue;
      if (number) number->setStoredValue(value == 0 ? 0.001 : value / 2);  // which agrees with most others
      if (subject.name) change.addChild(*subject.name);
      const bool isValue = change.getName() == "modify_" + subject.kind;
      // The value is written anew, since a number was replaced after change() had made its
      // element. Rows and curves have no such second value and keep the element they got, with the
      // name added above.
      const std::string element = isValue ? takeChange(subject, setting, settings) : zynscript::writeXML(change);
      SCOPED_TRACE(element);
      zyncmd::CommandManager commands{host};
      const ScriptRun run(commands, element);
      const std::set<std::string>& names = reasons[key];
      // An edit counts if the sheet differs, if a choice of the view alone would show the setting,
      // or if no reason was given and another view has it. All this is read while the edit is in
      // force, so undo() comes last.
      const bool counts =
          sheetOf(subject) != before || names.contains("") || (run.reason.empty() && isOnAnotherSheet(subject, key));
      // The blank after "is" and the words in front keep a name from being found inside a longer
      // one. Any one of the choices is enough.
      const bool isNamed = std::ranges::any_of(names, [&](const std::string& name) {
        return !name.empty() && run.reason.find("while " + name + " is ") != std::string::npos;
      });
      // Where no choice was found that shows the setting, the reason has at least to name the
      // setting itself.
      const bool isTold = names.empty() && run.reason.find(key.first) != std::string::npos;
      EXPECT_TRUE(counts || isNamed || isTold || isRefusedAnyway(run.reason))
          << run.reason << ", but not " << testing::PrintToString(names);
      commands.undo();
      ++edited;
    }
  }

  // Of nodes.
  void expectReasons(zyninterface::GuiNodeInterfaceManager& manager, const std::string& kind,
                     zyncoreinterface::GuiInterface& node) {
    SCOPED_TRACE(node.getNodeName());
    // Outlives each call of the lambda, which fills it again and hands out the data set it holds.
    zyncoreinterface::SelectionDependantState state;
    XMLNode name(kind + "_name");
    name.addAttribute("name", node.getNodeName());
    expectReasons({kind,
                   [&]() -> zyndata::DataSet& {
                     manager.getSelectionDependantState({&node}, state);
                     return *state.getDataSet();
                   },
                   name});
  }

 private:
  std::set<std::string> asked_;
};

TEST_F(EditReasons, AreToldOfGeometry) {
  const TemporaryDirectory directory;
  auto& manager = host.getGuiGeometryNodeInterfaceManager();
  makeEveryGeometry(host, directory.path, [&](auto& node) { expectReasons(manager, "geometry", node); });
  // Settings that are skipped fail no check, so without these counts a test that tries nothing
  // would pass.
  EXPECT_GT(edited, 300);
  EXPECT_GT(refused, 5);
}

TEST_F(EditReasons, AreToldOfAttributes) {
  auto& manager = host.getGuiAttributeInterfaceManager();
  for (const AttributeRule& rule : attributeRules) {
    if (rule.isForHost) expectReasons(manager, "attribute", *manager.createAttribute(rule.type, false));
  }
  EXPECT_GT(edited, 100);
}

TEST_F(EditReasons, AreToldOfPages) {
  using namespace zyncmd::settings;
  for (const zyncmd::SettingsBlock* const page :
       {&solverControl, &modelConfig, &solar, &visibility, &bciRom, &units, &concentrations, &userPreferences}) {
    SCOPED_TRACE(page->name);
    // takeChange() puts "modify_" in front of the kind again, which gives the name of the page's
    // command.
    const std::string kind(page->name.substr(std::string_view("modify_").size()));
    expectReasons({kind, [&]() -> zyndata::DataSet& { return *page->get(host); }});
  }
  EXPECT_GT(edited, 100);
}

}  // namespace
