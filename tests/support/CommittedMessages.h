// Records the messenger's committed messages while it lives.
#pragma once

#include <utility>
#include <vector>

#include "zynmessenger/Messenger.h"

// Collects messages through a handler it installs, and puts the earlier handler back at the end of
// its life.
class CommittedMessages {
 public:
  CommittedMessages()
      : before_(messenger::setHandler([this](const messenger::Message& message) { all.push_back(message); })) {}
  // The handler captures this, so the object must stay where it is.
  CommittedMessages(const CommittedMessages&) = delete;
  CommittedMessages& operator=(const CommittedMessages&) = delete;
  ~CommittedMessages() { messenger::setHandler(std::move(before_)); }

  std::vector<messenger::Message> all;

 private:
  messenger::Handler before_;
};
