/*
 * Tests how the command manager runs, logs, undoes and redoes commands. The commands append words
 * to one global journal when they are done, undone or redone, so an expected string shows which
 * steps ran and in what order. Commands come in as XML elements through runScript or as objects
 * through registerCommand, and both end up on the same undo stack. The fixture keeps the logged
 * elements and the latest outcome other than done. As journal and isBroken are globals, the
 * fixture clears the first, and a test that sets the second sets it back.
 */
#include <gmock/gmock.h>

#include "support/ModelMessages.h"
#include "zynscript/CommandArguments.h"
#include "zynscript/CommandManagerBase.h"

using namespace zynscript;

namespace {

std::string journal;    // what the commands did
// While this is true, write throws after it has added its words, so the journal also shows steps
// that ended in an exception.
bool isBroken = false;  // the application that they ask

// <say text="a"/> writes its text; undoing it writes "-a", redoing "+a". Others behave as their flags say.
struct Say : Command {
  static constexpr std::string_view description_ = "say";
  explicit Say(const std::string& text, CommandFlags flags = {}) : Command(description_, {}, flags), text(text) {
    append<SimpleCommandArgument>(arguments, "text", text);
  }
  ~Say() override { journal += text == "last" ? "." : ""; }
  // The special flags are given here, so a Say that a test registers directly does not get them.
  static std::unique_ptr<Command> make(const XMLNode& element) {
    std::string text;
    if (!element.getAttribute("text", text)) return nullptr;
    if (text == "quietly") return std::make_unique<Say>(text, CommandFlags{.shouldBeLogged = false});
    if (text == "for good") return std::make_unique<Say>(text, CommandFlags{.canBeUndone = false, .clearsStack = true});
    return std::make_unique<Say>(text);
  }
  // "nonsense" fails before it writes, so nothing has changed. "half" writes and then fails, which
  // together with holdsUndoData makes a failed command that can still be undone.
  CommandDoResult doAction() override {
    if (text == "nonsense") {
      note("this is nonsense");
      return CommandDoResult::failed;
    }
    write(text);
    return text == "half" ? CommandDoResult::failed : CommandDoResult::done;
  }
  bool holdsUndoData() const override { return text == "half"; }
  bool undoAction() override { return write("-" + text), text != "for long"; }
  bool redoAction() override { return write("+" + text), true; }
  static void write(const std::string& words) {
    journal += words;
    if (isBroken) throw std::runtime_error("broken");
  }
  std::string text;
};
const MakerOf<Say> sayMaker;

// Waits until `bell` is rung.
struct BellRings : Event {
  static constexpr std::string_view description_ = "bell_rings";
  BellRings() : Event(description_) { bell = this; }
  ~BellRings() override { bell = nullptr; }
  static std::unique_ptr<Command> make(const XMLNode&) {
    auto event = std::make_unique<BellRings>();
    event->flagAsZynScript();
    return event;
  }
  // The mark comes after the call, so "abcd!" shows that the rest of the script and the waiting
  // commands ran inside it. Where the call throws, the mark is missing.
  void ring() { onEventSatisfied(), journal += "!"; }  // still alive after its end was reported
  static inline BellRings* bell = nullptr;
};
const MakerOf<BellRings> bellMaker;

struct Recorder : CommandObserver {
  void commandEnded(const XMLNode* element, Outcome outcome, const std::vector<std::string>& notes) override {
    if (outcome == Outcome::done) return;
    ended = outcome;
    line = element ? element->line : 0;
    reason = notes.empty() ? "" : notes.back();
  }
  bool refusesUnknownWords() const override { return isStrict; }

  Outcome ended = Outcome::done;
  unsigned line = 0;
  std::string reason;
  bool isStrict = false;
};

struct Engine : testing::Test {
  Engine() {
    journal.clear();
    manager.setLog([this](const XMLNode& element) { log.addChild(element); });
  }
  void run(const std::string& elements) {
    manager.runScript(readXML("<script>" + elements + "</script>"), {}, recorder);
  }
  void say(const std::string& text) { manager.registerCommand(std::make_unique<Say>(text)); }

  CommandManagerBase manager;
  Recorder recorder;
  XMLNode log{"script"};
};

}  // namespace

TEST_F(Engine, TheLogOfAScriptDoesTheSameAgain) {
  // Step by step this gives a, b, -b, quietly, -quietly, +quietly, -quietly, c, -c, +c. The log
  // holds say a, say b, undo, say c, undo and redo, which makes 6.
  run("<say text='a'/><say text='b'/><undo/><say text='quietly'/><undo/><redo/><undo/><say text='c'/><undo/><redo/>");
  EXPECT_EQ(journal, "ab-bquietly-quietly+quietly-quietlyc-c+c");
  EXPECT_EQ(log.getChildren().size(), 6u);  // the quiet one leaves no trace, nor do its steps

  const XMLNode first = readXML(writeXML(log));
  journal.clear();
  CommandManagerBase another;
  another.runScript(first, {}, recorder);
  EXPECT_EQ(journal, "ab-bc-c+c");
  EXPECT_TRUE(another.undo() && another.undo());
  EXPECT_FALSE(another.undo());
  EXPECT_EQ(journal, "ab-bc-c+c-c-a");
}

TEST_F(Engine, WhatAnObserverThrowsReachesTheCallerAndEndsTheScriptAlone) {
  struct Strict : CommandObserver {
    void commandStarts(const XMLNode* element) override { throwAt(element, "start"); }
    void commandEnded(const XMLNode* element, Outcome, const std::vector<std::string>&) override {
      throwAt(element, "end");
    }
    void throwAt(const XMLNode* element, std::string_view moment) const {
      std::string text;
      if (element && element->getAttribute("throws", text) && text == moment) throw std::runtime_error(text);
    }
  } strict;
  const auto script = [](const std::string& element) {
    return readXML("<script>" + element + "<say text='x'/></script>");
  };
  EXPECT_THROW(manager.runScript(script("<say text='a' throws='end'/>"), {}, strict), std::runtime_error);
  EXPECT_THROW(manager.runScript(script("<say text='b' throws='start'/>"), {}, strict), std::runtime_error);
  // The script stops at the bell and returns, so nothing is thrown yet. The exception of "c" comes
  // out of ring, which continues the script, and the script folder is kept until then.
  manager.runScript(script("<bell_rings/><say text='c' throws='end'/>"), "/scripts/one.xml", strict);
  EXPECT_EQ(getScriptFolder(), "/scripts");
  EXPECT_THROW(BellRings::bell->ring(), std::runtime_error);
  EXPECT_EQ(getScriptFolder(), "");
  // "c" was done before its observer threw, so it is on the undo stack; the "x" after it never
  // ran.
  EXPECT_TRUE(manager.undo());
  run("<say text='d'/>");
  EXPECT_EQ(journal, "ac-cd");  // the bell had no time to answer
}

TEST_F(Engine, WhatWasDoneCanBeUndoneAlsoWhereTheLogThrows) {
  struct Strict : CommandManagerBase {
    void reportRefusedStep(const Command&) override { throw std::runtime_error("refused"); }
  } strict;
  // Each step is done before it is logged, so it counts although the log throws: a, then -a, then
  // +a, and the last undo finds "a" done again.
  strict.setLog([](const XMLNode&) { throw std::runtime_error("the disk is full"); });
  EXPECT_THROW(strict.registerCommand(std::make_unique<Say>("a")), std::runtime_error);
  EXPECT_THROW(strict.undo(), std::runtime_error);
  EXPECT_THROW(strict.redo(), std::runtime_error);
  strict.setLog({});
  EXPECT_TRUE(strict.undo());
  EXPECT_EQ(journal, "a-a+a-a");

  strict.registerCommand(std::make_unique<Say>("for long"));
  // undoAction writes and then gives false, which comes out as an exception here; an empty stack
  // would make undo return false instead.
  for (int i = 0; i < 2; ++i) EXPECT_THROW(strict.undo(), std::runtime_error);  // it can be tried again
}

TEST_F(Engine, AStepThatThrowsCanBeTriedAgainAndWhatWasHalfDoneIsUndone) {
  say("a");
  say("b");
  // The broken call writes its words and throws without moving the command between undo and redo,
  // so the second call acts on the same one: -b twice, then +b twice.
  for (const auto step : {&CommandManagerBase::undo, &CommandManagerBase::redo}) {
    isBroken = true;
    EXPECT_THROW((manager.*step)(), std::runtime_error);
    isBroken = false;
    EXPECT_TRUE((manager.*step)());
  }
  EXPECT_EQ(journal, "ab-b-b+b+b");

  isBroken = true;
  EXPECT_THROW(say("c"), std::runtime_error);  // which says that it has changed nothing
  EXPECT_THROW(say("half"), std::runtime_error);
  isBroken = false;
  // holdsUndoData is false for "c" and true for "half", so of these two the stack got "half"
  // alone, and the steps undo half and then b.
  EXPECT_TRUE(manager.undo() && manager.undo());
  EXPECT_EQ(journal, "ab-b-b+b+bchalf-half-b");
}

TEST_F(Engine, ReasonsThatNobodyWatchesForGoToTheMessageSink) {
  const ModelMessages messages;
  say("nonsense");
  note("outside of a command");
  run("<say text='nonsense'/>");
  ASSERT_EQ(messages.all.size(), 2u);
  EXPECT_EQ(messages.all[0].text, "this is nonsense");
  EXPECT_EQ(messages.all[1].text, "outside of a command");
}

TEST_F(Engine, AScriptEndsAtTheFirstElementThatIsNotDone) {
  const struct {
    std::string element;
    Outcome outcome;
    std::string reason;
  } cases[] = {{"<sai/>", Outcome::unknownCommand, "there is no command \"sai\", only say, "},
               {"<say/>", Outcome::incompleteElement, "no attribute \"text\""},
               {"<say text='nonsense'/>", Outcome::failed, "this is nonsense"},
               {"<redo/>", Outcome::nothingToActOn, "there is nothing to redo"}};
  for (const auto& [element, outcome, reason] : cases) {
    journal.clear();
    run("\n<say text='a'/>\n" + element + "<say text='b'/>");
    EXPECT_EQ(journal, "a") << element;
    EXPECT_EQ(recorder.ended, outcome) << element;
    EXPECT_EQ(recorder.line, 3u) << element;
    EXPECT_THAT(recorder.reason, testing::StartsWith(reason)) << element;
  }
}

TEST_F(Engine, AUsersWordsAreKnownOrRefused) {
  const std::pair<std::string, std::string> cases[] = {
      {"<say text='a' txt='b'/>", R"("say" has no use for the attribute "txt", only for "text")"},
      {"<say text='a' text='b'/>", R"("say" has no use for a second attribute "text", only for "text")"},
      {"<say text='a'><to/>you</say>", R"("say" has no use for the element "to", the text "you", only for "text")"},
      {"<undo steps='2'/>", R"("undo" has no use for the attribute "steps")"}};
  say("-");
  for (const auto& [element, reason] : cases) {
    recorder.isStrict = true;
    journal.clear();
    run(element);
    EXPECT_EQ(journal, "");
    EXPECT_EQ(recorder.ended, Outcome::unknownWords);
    EXPECT_EQ(recorder.reason, reason);
    recorder.isStrict = false;  // as the application reads what it has written
    run(element);
    EXPECT_NE(journal, "");
  }
}

TEST_F(Engine, WhatComesWhileAScriptWaitsRunsAfterItInOrder) {
  run("<say text='a'/><bell_rings/><say text='b'/>");
  // These two wait behind the script: the bell lets b run first, then c and d. Undo is refused in
  // the meantime.
  say("c");
  say("d");
  EXPECT_EQ(journal, "a");
  EXPECT_FALSE(manager.undo());
  ASSERT_NE(manager.getPendingCommand(), nullptr);
  BellRings::bell->ring();
  EXPECT_EQ(journal, "abcd!");
  EXPECT_EQ(log.getChildren()[1].getName(), "bell_rings");
  EXPECT_TRUE(manager.undo());
  EXPECT_EQ(journal, "abcd!-d");
  EXPECT_EQ(BellRings::bell, nullptr);
}

TEST_F(Engine, AnInterruptedScriptLeavesUndoUsable) {
  run("<say text='a'/><bell_rings/><say text='b'/>");
  say("c");
  // What is left of the script is dropped, here b, but c, which waited behind it, runs. The log
  // has a and c, without the bell that never rang.
  manager.interruptScript();
  EXPECT_EQ(journal, "ac");
  EXPECT_EQ(recorder.ended, Outcome::failed);
  EXPECT_EQ(log.getChildren().size(), 2u);
  EXPECT_TRUE(manager.undo() && manager.undo());
  EXPECT_EQ(journal, "ac-c-a");
}

TEST_F(Engine, NothingRunsInsideAnother) {
  struct Outer : Command {
    explicit Outer(Engine& test) : Command("outer"), test(test) {}
    // The say is put off until the outer command has ended, so its word follows the bracket:
    // "(do)" and then "do".
    void inside(const std::string& from) {
      test.say(from);
      EXPECT_FALSE(test.manager.undo());
      journal += "(" + from + ")";
    }
    CommandDoResult doAction() override { return inside("do"), CommandDoResult::done; }
    bool undoAction() override { return inside("undo"), true; }
    Engine& test;
  };
  manager.registerCommand(std::make_unique<Outer>(*this));
  EXPECT_EQ(journal, "(do)do");
  manager.undo();
  manager.undo();
  EXPECT_EQ(journal, "(do)do-do(undo)undo");
}

TEST_F(Engine, KeepsWhatCanBeUndone) {
  say("a");
  say("half");  // failed, but changed something
  say("nonsense");
  EXPECT_TRUE(manager.undo());
  EXPECT_EQ(journal, "ahalf-half");
  EXPECT_EQ(log.getChildren().size(), 3u);  // "half" is done and undone there, too
  say("b");
  EXPECT_FALSE(manager.redo());
  run("<say text='for good'/>");
  EXPECT_FALSE(manager.undo());
}

TEST_F(Engine, EndsWithAllKindsOfWorkLeft) {
  auto another = std::make_unique<CommandManagerBase>();
  // This leaves one command to undo, one to redo and, with the next line, one waiting behind the
  // script, which are the three dots. The last element of the script has not become a command yet,
  // so it adds none.
  another->runScript(readXML("<s><say text='last'/><say text='last'/><undo/><bell_rings/><say text='last'/></s>"), {},
                     recorder);
  another->registerCommand(std::make_unique<Say>("last"));
  journal.clear();
  another.reset();
  EXPECT_EQ(journal, "...");
  EXPECT_EQ(BellRings::bell, nullptr);
}
