// The values of an object that a new one of its type does not have, as text: what a user has chosen, in the words of
// its settings.
#pragma once

#include <map>
#include <memory>
#include <string>

#include "SettingsText.h"
#include "host/HeadlessHost.h"

class OwnSettings {
 public:
  // Without what every object has, such as its place, and what is told already.
  std::vector<std::string> of(const PRJTransfObj& object, const Sheets& sheets, const Project& project,
                              const IsTold& isTold);

 private:
  const zyndata::DataSet* usualFor(uint32_t typeCode, bool isWall);  // null: users make none

  struct Usual {
    std::unique_ptr<PRJTransfObj> object;  // which some settings ask for the names of its nodes
    std::unique_ptr<zyndata::DataSet> set;
  };

  HeadlessHost plain_;
  std::map<std::pair<uint32_t, bool>, Usual> usual_;
};
