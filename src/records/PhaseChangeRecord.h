// How a solid melts: over a band around its melting temperature it takes up the latent heat, and then has the specific
// heat of the liquid. Part of the material's record.
#pragma once

#include <cstdint>
#include <tuple>

struct PhaseChangeRecord {
  uint32_t phaseChangeEnabled = 0;  // 1: it melts
  double liquidSpecificHeat = 0;
  uint32_t latentHeatUnit = 0;
  double latentHeat = 0;
  double meltTemperature = 0;  // the middle of the band
  uint32_t meltTemperatureBandUnit = 0;
  double meltTemperatureBand = 1;  // K

  bool isEnabled() const { return phaseChangeEnabled == 1; }
  double getMeltStartTemperature() const { return meltTemperature - 0.5 * meltTemperatureBand; }
  double getMeltEndTemperature() const { return meltTemperature + 0.5 * meltTemperatureBand; }

  // What a record from outside stands for: a band of 0 says nothing and is one of 1 K.
  PhaseChangeRecord completed() const {
    PhaseChangeRecord record = *this;
    record.phaseChangeEnabled = isEnabled();
    if (meltTemperatureBand == 0) record.meltTemperatureBand = 1;
    return record;
  }

  // Units do not count.
  friend bool operator==(const PhaseChangeRecord& a, const PhaseChangeRecord& b) {
    const auto values = [](const PhaseChangeRecord& r) {
      return std::tuple(r.isEnabled(), r.liquidSpecificHeat, r.latentHeat, r.meltTemperature, r.meltTemperatureBand);
    };
    return values(a) == values(b);
  }
};
