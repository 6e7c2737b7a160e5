// Tells whoever uses a program without windows what commands and the model report, in words: one line a message.
#pragma once

#include <cstddef>
#include <iosfwd>
#include <mutex>
#include <string>
#include <string_view>

#include "base/ModelMessageSink.h"
#include "zynmessenger/Messenger.h"

// Prints messages while it lives, from whichever thread: one for the whole program.
class Messages final : public ModelMessageHandler {
 public:
  explicit Messages(std::ostream& out);
  ~Messages();

  void post(unsigned category, unsigned severity, unsigned number, const char* text) override;
  void postWide(unsigned category, unsigned severity, unsigned number, std::wstring text) override;
  void printLine(int severity, std::string_view text);

  // For those who look at the last lines alone.
  void printCount(std::ostream& errors) const;

 private:
  void print(unsigned category, unsigned severity, unsigned number, std::string line);
  void print(const messenger::Message& message);

  std::ostream& out_;
  std::mutex printing_;
  std::size_t warnings_ = 0;
  ModelMessageHandler* model_ = ModelMessageSink::getHandler();
  messenger::Handler messenger_;
};
