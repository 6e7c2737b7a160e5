// How the application tells its user something: a message is put together on the messenger and then committed.
//
//   messenger::aout().setSeverity(3).setErrorCode(messenger::getErrorNumber(15000, 7)).appendMsg(name).commitMessage();
//
// Committed messages go to the handler that the host installs; without one, to standard error.
#pragma once

#include <functional>
#include <string>
#include <string_view>

namespace messenger {

struct Message {
  int severity = 0;
  int errorCode = 0;
  std::string text;
};

class Messenger {
 public:
  Messenger& setSeverity(int severity);
  Messenger& setErrorCode(int code);
  Messenger& appendMsg(std::string_view text);
  // Hands the message over and starts an empty one.
  void commitMessage();

 private:
  Message pending_;
};

using Handler = std::function<void(const Message&)>;

// Answers the handler that was installed before.
Handler setHandler(Handler handler);

// The calling thread's messenger.
Messenger& aout();

// One number for a module and the number of a case within it.
int getErrorNumber(int module, int number);

}  // namespace messenger
