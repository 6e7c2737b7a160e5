/*
 * Checks the static channel through which model code reports messages. Messages go to the handler
 * installed at that moment, here a ModelMessages object that collects them for as long as it
 * lives. Without a handler they are dropped, so posting needs no preparation.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <thread>

#include "base/ModelMessageSink.h"
#include "support/ModelMessages.h"

using testing::ElementsAre;
using testing::SizeIs;

TEST(ModelMessageSink, HandsMessagesOnUnchangedAndDropsThemWithoutAHandler) {
  ModelMessageSink::post(ModelMessageSink::general, ModelMessageSink::error, 13, "nobody listens");
  {
    ModelMessages messages;
    // Text with percent signs must arrive as it is, since using it as a format would read
    // arguments that do not exist.
    ModelMessageSink::post(ModelMessageSink::files, ModelMessageSink::warning, ModelMessageSink::wholeText, "100%s %n");
    ModelMessageSink::post(ModelMessageSink::csvImport, ModelMessageSink::error, 5);
    ModelMessageSink::post(ModelMessageSink::smartParts, ModelMessageSink::information, 7,
                           std::wstring(L"L\u00fcfter"));
    // Module, severity and number arrive as plain numbers, narrow and wide text in separate
    // fields.
    EXPECT_THAT(messages.all, ElementsAre(ModelMessage{4000, 2, 999, "100%s %n"}, ModelMessage{18000, 1, 5, {}},
                                          ModelMessage{19000, 3, 7, {}, L"L\u00fcfter"}));
  }
  EXPECT_EQ(ModelMessageSink::getHandler(), nullptr);
  ModelMessageSink::post(ModelMessageSink::general, ModelMessageSink::error, 13, "nobody listens again");
}

TEST(ModelMessageSink, TakesMessagesFromSeveralThreads) {
  ModelMessages messages;
  // Run by two threads at once, so a collector or sink without locking could lose some of the 200
  // messages.
  const auto post = [] {
    for (unsigned i = 0; i < 100; ++i) ModelMessageSink::post(ModelMessageSink::general, 3, i, "Direction X");
  };
  std::thread other(post);
  post();
  // Both threads must be done before the list is read without a lock.
  other.join();
  EXPECT_THAT(messages.all, SizeIs(200));
}
