// Records what model code posts to the message sink while it lives; tasks may post from several threads.
#pragma once

#include <mutex>
#include <optional>
#include <ostream>
#include <string>
#include <utility>
#include <vector>

#include "base/ModelMessageSink.h"

// Collects messages as comparable values, for as long as a ModelMessages object is installed as
// the sink's handler. The constructor remembers the handler it replaces and the destructor puts it
// back, so nested recorders must end in reverse order. Posts append to one list under a lock.
struct ModelMessage {
  unsigned category = 0, severity = 0, number = 0;
  std::optional<std::string> text;  // none for a null text
  std::wstring wideText = {};

  friend bool operator==(const ModelMessage&, const ModelMessage&) = default;
  friend std::ostream& operator<<(std::ostream& out, const ModelMessage& m) {
    return out << m.category << '/' << m.severity << '/' << m.number << ' ' << m.text.value_or("(no text)");
  }
};

class ModelMessages final : public ModelMessageHandler {
 public:
  ModelMessages() : before_(ModelMessageSink::getHandler()) { ModelMessageSink::setHandler(this); }
  ModelMessages(const ModelMessages&) = delete;
  ModelMessages& operator=(const ModelMessages&) = delete;
  ~ModelMessages() { ModelMessageSink::setHandler(before_); }

  void post(unsigned category, unsigned severity, unsigned number, const char* text) override {
    // A null text becomes nullopt, which stays distinct from an empty string.
    add({category, severity, number, text ? std::optional<std::string>(text) : std::nullopt});
  }
  void postWide(unsigned category, unsigned severity, unsigned number, std::wstring text) override {
    // A wide message has no narrow text, so it prints as "(no text)".
    add({category, severity, number, std::nullopt, std::move(text)});
  }

  // Reading takes no lock, so look at it only once the posting threads have finished.
  std::vector<ModelMessage> all;

 private:
  void add(ModelMessage message) {
    const std::lock_guard lock(adding_);
    all.push_back(std::move(message));
  }

  ModelMessageHandler* before_;
  std::mutex adding_;
};
