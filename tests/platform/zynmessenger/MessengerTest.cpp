/*
 * Checks that a message is built up piece by piece and handed over only on commit.
 */
#include <gtest/gtest.h>

#include "support/CommittedMessages.h"
#include "zynmessenger/Messenger.h"

TEST(Messenger, CommitHandsOverTheMessageAndStartsAnew) {
  CommittedMessages messages;
  messenger::aout().setSeverity(3).setErrorCode(messenger::getErrorNumber(15000, 7)).appendMsg("a").appendMsg("b");
  EXPECT_TRUE(messages.all.empty());
  messenger::aout().commitMessage();
  messenger::aout().appendMsg("next").commitMessage();

  ASSERT_EQ(messages.all.size(), 2u);
  EXPECT_EQ(messages.all[0].severity, 3);
  EXPECT_EQ(messages.all[0].errorCode, messenger::getErrorNumber(15000, 7));
  EXPECT_EQ(messages.all[0].text, "ab");
  EXPECT_EQ(messages.all[1].text, "next");
  // The severity 3 of the first message must not carry over into the second.
  EXPECT_EQ(messages.all[1].severity, 0);
}
