// The file "regiont": the temperatures of regions over time, a line for each. Older solutions have it in other forms;
// it takes the current one before the first line is added.
#pragma once

#include <map>
#include <utility>
#include <vector>

#include "solution/PDHistoryFile.h"
#include "zynssv/ZYNSerial.h"

struct RegionTemperatureRecord {
  ZYNSerial serial;  // of the region
  float time = 0, value1 = 0, value2 = 0;
};
using RegionTemperatures = std::map<ZYNSerial, std::pair<float, float>>;

class PDRegionFile : public PDHistoryFile {
 public:
  PDRegionFile() : PDHistoryFile("regiont") {}

  bool isInText() const;        // as a missing file will be
  unsigned getVersion() const;  // 2, or 1 where the second value is missing
  bool append(const std::vector<RegionTemperatureRecord>& records);
  // All, or those of one region, in the order of the file. False when there is no file, or its end is not whole.
  bool read(const ZYNSerial* region, std::vector<RegionTemperatureRecord>& records) const;

 private:
  std::string readHead() const;
  bool readLines(unsigned version, std::vector<RegionTemperatureRecord>& records) const;
  bool readWords(unsigned version, std::vector<RegionTemperatureRecord>& records) const;
  bool renew();
};
