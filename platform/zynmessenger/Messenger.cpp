/*
 * Collects one message per thread and, on commit, gives it to the handler shared by the whole
 * process, or prints it when none is installed. The setters fill the pending message and return
 * the messenger, so that calls can be chained. Looking up and replacing the handler take the same
 * mutex.
 */
#include "zynmessenger/Messenger.h"

#include <iostream>
#include <mutex>
#include <utility>

namespace messenger {
namespace {

std::mutex handlerMutex;

Handler& installedHandler() {
  static Handler handler;
  return handler;
}

void print(const Message& message) {
  std::cerr << "message " << message.errorCode << " (severity " << message.severity << "): " << message.text << '\n';
}

}  // namespace

Messenger& Messenger::setSeverity(int severity) {
  pending_.severity = severity;
  return *this;
}

Messenger& Messenger::setErrorCode(int code) {
  pending_.errorCode = code;
  return *this;
}

Messenger& Messenger::appendMsg(std::string_view text) {
  pending_.text += text;
  return *this;
}

void Messenger::commitMessage() {
  // Emptied before the handler runs, so a handler that reports something itself on this thread
  // starts from a blank message.
  const Message message = std::exchange(pending_, {});
  Handler handler;
  {
    const std::lock_guard lock(handlerMutex);
    // Copied under the lock and called after it is released: a handler that calls `setHandler` or
    // commits a message would otherwise wait for itself.
    handler = installedHandler();
  }
  handler ? handler(message) : print(message);
}

Handler setHandler(Handler handler) {
  const std::lock_guard lock(handlerMutex);
  return std::exchange(installedHandler(), std::move(handler));
}

Messenger& aout() {
  thread_local Messenger messenger;
  return messenger;
}

int getErrorNumber(int module, int number) { return module + number; }

}  // namespace messenger
