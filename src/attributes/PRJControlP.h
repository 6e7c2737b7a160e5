// How the power of a controlled part follows its temperature at each of its frequencies. Controllers carry it and
// choose among the frequencies. These stand in the order of their keys, which is also that of the rows in the sheet; a
// new one comes last.
#pragma once

#include <cstddef>
#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "attributes/PRJControlFrequencyP.h"
#include "attributes/RecordAttribute.h"
#include "model/ShownInTurn.h"
#include "records/ControlAttributeRecord.h"

namespace zyndata {
class AttributeResolver;
class ControlAttributeDataSet;
}  // namespace zyndata

class PRJControlP : public RecordAttribute<PRJControlP, ControlAttributeRecord, AttributeType::control,
                                           &ZYNVisitor::visitPRJControlP>,
                    public ShownInTurn {
 public:
  using RecordAttribute::RecordAttribute;
  PRJControlP(const PRJControlP& other);  // with frequencies of its own

  void accept(ZYNVisitor& visitor) override;     // and the frequencies
  bool isEqual(const PRJControlP& other) const;  // units do not count

  // Which unit the sheet shows.
  uint32_t getFrequencyUnit() const { return data.frequencyUnit; }
  uint32_t getTemperatureUnit() const { return data.temperatureUnit; }
  uint32_t getPowerUnit() const { return data.powerUnit; }
  void setFrequencyUnit(uint32_t unit) { data.frequencyUnit = unit; }
  void setTemperatureUnit(uint32_t unit) { data.temperatureUnit = unit; }
  void setPowerUnit(uint32_t unit) { data.powerUnit = unit; }

  struct FoundFrequency {
    std::size_t row;
    PRJControlFrequencyP* frequency;
  };
  std::vector<PRJControlFrequencyP*> getFrequencies() const;
  std::vector<PRJControlFrequencyP*> getFrequenciesByValue() const;  // ascending
  PRJControlFrequencyP* getFrequencyByKey(uint32_t key) const;       // null when there is none, as the next
  PRJControlFrequencyP* getFrequencyAt(std::size_t row) const;
  std::optional<FoundFrequency> findFrequency(double hertz) const;  // the first that is nearly equal

  uint32_t getNextKey() const;
  // Null, and no change, when there is one of this key.
  PRJControlFrequencyP* addFrequency(const ControlFrequencyAttributeRecord& record);
  PRJControlFrequencyP* addDefaultFrequency();  // of 1 GHz
  void removeFrequency(uint32_t key) { frequencies_.erase(key); }
  // A ControlFrequencyPointsRecord with the points behind it. Points at temperatures that the frequency has already are
  // left out. False when there is no such frequency, or fewer points than the record says.
  bool addFrequencyPoints(std::span<const std::byte> record);

  void fillDataSet(zyndata::DataSet& set) override;
  void showEach(const std::function<void()>& look) override;  // frequency
  void exchange(zyndata::Exchange& x, zyndata::DataSet& set) override;
  void exchangeRecords(RecordExchange& x) override;
  void copyFrequenciesFrom(const zyndata::ControlAttributeDataSet& set);  // those whose keys are free

  // A text file with two columns for each frequency. Tells the user when it cannot be written.
  bool exportTable(const std::string& file) const override;

  // What programs ask of it: at a higher frequency a part draws more power, and runs up to lower temperatures.
  bool checkCurvesRiseWithFrequency() const;
  bool checkLowLimitsFallWithFrequency() const;
  bool checkHighLimitsFallWithFrequency() const;
  bool checkCurvesCoverLimits() const;
  std::optional<double> getPowerAt(double hertz, double temperature) const;

 private:
  PRJControlFrequencyP* insert(const ControlFrequencyAttributeRecord& record);  // as it is
  PRJControlFrequencyP* addEntry(const zyndata::ControlEntry& entry);
  std::vector<zyndata::ControlEntry> listEntries() const;
  void takeEntries(const std::vector<zyndata::ControlEntry>& entries, zyndata::AttributeResolver* resolver);

  std::map<uint32_t, std::unique_ptr<PRJControlFrequencyP>> frequencies_;  // by key
  uint32_t selectedKey_ = 0;                                               // in the sheet; 0: none
};
