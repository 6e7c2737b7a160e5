/*
 * Translates process types to and from their names in scripts, by one table that serves both
 * directions, and hands outgoing elements to a single sender that all transmitters share.
 */
#include "zynscript/ProcessMessages.h"

#include <utility>

namespace zynscript {
namespace {

constexpr std::pair<AppType, std::string_view> names[] = {{AppType::gui, "gui"},
                                                          {AppType::solver, "solver"},
                                                          {AppType::commandCenter, "commandCenter"},
                                                          {AppType::eda, "eda"},
                                                          {AppType::mcad, "mcad"}};

// Being local, the sender is constructed at the first call, so it can be installed even while
// other static objects are still being initialised.
XMLMessageTransmitter::Sender& installedSender() {
  static XMLMessageTransmitter::Sender sender;
  return sender;
}

}  // namespace

bool stringFromAppType(AppType type, std::string& text) {
  for (const auto& [known, name] : names) {
    if (known != type) continue;
    text = name;
    return true;
  }
  return false;
}

bool appTypeFromString(std::string_view text, AppType& type) {
  for (const auto& [known, name] : names) {
    if (name != text) continue;
    type = known;
    return true;
  }
  return false;
}

std::vector<std::string> getAppTypeNames() {
  std::vector<std::string> all;
  for (const auto& [known, name] : names) all.emplace_back(name);
  return all;
}

void XMLMessageTransmitter::transmitNode(const XMLNode& element) const {
  // An empty `std::function` would throw when called, hence the test before it.
  if (installedSender()) installedSender()(address_, element);
}

void XMLMessageTransmitter::setSender(Sender sender) { installedSender() = std::move(sender); }

}  // namespace zynscript
