// The application's processes, and the commands that they exchange as elements.
#pragma once

#include <filesystem>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "zynscript/XMLNode.h"

namespace zynscript {

enum class AppType : unsigned { gui = 4001, solver, commandCenter, eda, mcad };

// The names of processes in scripts. False when there is none; the second argument is then as before.
bool stringFromAppType(AppType type, std::string& text);
bool appTypeFromString(std::string_view text, AppType& type);
std::vector<std::string> getAppTypeNames();

// Receives what other processes send. `source` is the process at the other end of the connection, which whoever keeps
// the connection answers for; it is never taken from the message.
class ZynScriptReceiverObserver {
 public:
  virtual void commandFinished(bool success) = 0;
  virtual void doCommand(const XMLNode& command) = 0;
  virtual void commandReceived(AppType source, const XMLNode& command) = 0;
  virtual void changeRunningPath(const std::filesystem::path& script) = 0;

 protected:
  ~ZynScriptReceiverObserver() = default;
};

// Sends elements to another process, by the way that the host has installed. Without one, nothing is sent.
class XMLMessageTransmitter {
 public:
  struct Address {
    AppType from, to;
    unsigned messageClass, type;
  };
  using Sender = std::function<void(const Address&, const XMLNode&)>;

  XMLMessageTransmitter(AppType from, AppType to, unsigned messageClass, unsigned type)
      : address_{from, to, messageClass, type} {}

  void transmitNode(const XMLNode& element) const;
  static void setSender(Sender sender);

 private:
  Address address_;
};

}  // namespace zynscript
