// Units of physical quantities. The model holds every value in the first unit of its quantity; a unit enumeration is
// the user's choice among the others, and the numbers that refer to it are shown and entered in that unit.
#pragma once

#include <array>
#include <functional>
#include <string_view>
#include <utility>

#include "data/EnumValue.h"

namespace zyndata {

// Converts a value between two units of a category, given by their positions. 0: done; 1: no such category; 3: no such
// unit; 5: a category that is never converted. The result is written only when it is 0.
int convertUnits(int category, int fromIndex, int toIndex, double value, double& result);

// A quantity, by its kind: its category and, where a user can choose its unit, the usual key of that choice and the
// symbols shown, in the order of the category's units. They are Windows-1252 texts: \260 is the degree sign.
struct UnitKind {
  int category;
  std::string_view key{};
  std::array<std::string_view, 8> symbols{};
};
inline constexpr UnitKind unitKinds[] = {
    {0, "lengthUnit", {"m", "cm", "mm", "micron", "in", "ft", "U", "mil"}},
    {18, "conductivityUnit", {"W/(mK)", "Btu/(hr ft \260F)", "Cal/(s cm \260C)", "Btu/(hr ft R)"}},
    {19, "htcUnit", {"W/(m^2 K)", "Btu/(hr ft^2 \260F)"}},
    {4, "temperatureUnit", {"\260C", "\260F", "K", "R"}},
    {26, "conductivityCoeffientUnit", {"W/(m K^2)", "Btu/(hr ft \260F^2)", "Cal/(s cm \260C^2)", "Btu/(hr ft R^2)"}},
    {3, "angleUnit", {"deg", "rad"}},
    {13, "pressureUnit", {"Pa", "in H2O", "mm Hg", "in Hg", "Atm", "psi"}},
    {11, "volRateUnit", {"m^3/s", "m^3/hr", "l/s", "cfm"}},
    {64},  // flow rate for a power
    {25, "angularVelocityUnit", {"rad/s", "rpm"}},
    {5, "powerUnit", {"W", "Btu/hr", "Btu/s", "Cal/s", "ft lbf/s", "mW", "kW"}},
    {70, "noiseUnit", {"dB"}},
    {28, "resistanceUnit", {"K/W", "\260F hr/Btu", "K/mW"}},
    {62, "capacitanceUnit", {"J/K", "mJ/K"}},
    {17, "densityUnit", {"kg/m^3", "g/cm^3", "lb/ft^3", "lb/in^3"}},
    {20, "specificHeatUnit", {"J/(kg K)", "Cal/(g \260C)", "Btu/(lb \260F)"}},
    {42, "inverseLengthUnit", {"1/m", "1/cm", "1/mm", "1/micron", "1/in", "1/ft", "1/U", "1/mil"}},
    {59, "electricalResistanceUnit", {"Ohm m", "micro Ohm cm"}},
    {60, "electricalResistanceCoeffUnit", {"Ohm m/K", "micro Ohm cm/K"}},
    {29, "accelerationUnit", {"m/s^2", "ft/s^2"}},
    {8, "areaUnit", {"m^2", "in^2", "ft^2", "mm^2"}},
    {44, "concentrationUnit", {"kg/kg", "lb/lb", "ppm"}},
    {57, "currentUnit", {"A", "mA"}},
    {67, "currentDensityUnit", {"A/m^2", "A/cm^2", "A/mm^2", "mA/mm^2", "mA/mil^2"}},
    {68, "currentPerVolumeUnit", {"A/m^3", "mA/m^3"}},
    {41, "temperatureDifferenceUnit", {"\260C", "\260F"}},
    {24, "diffusivityUnit", {"m^2/s", "in^2/s"}},
    {16, "dynamicViscosityUnit", {"N s/m^2", "Centipoise", "gf s/cm^2", "lbf s/ft^2"}},
    {27, "viscosityCoefficientUnit", {"N s/(m^2K)", "Centipoise/\260C", "gf s/(cm^2\260C)", "lbf s/(ft^2\260F)"}},
    {49},  // electrical conductivity
    {58},  // length, or light's time for it
    {1, "massUnit", {"kg", "g", "lbm"}},
    {10, "velocityUnit", {"m/s", "cm/s", "ft/s", "ft/min", "km/hr"}},
    {6, "powerAreaUnit", {"W/m^2", "Btu/(hr ft^2)", "W/in^2"}},
    {51, "voltageUnit", {"V", "mV", "kV"}},
    {2, "timeUnit", {"s", "ms", "min", "hr", "day", "micro-s", "nano-s", "pico-s"}},
    {15, "massFlowratePerAreaUnit", {"kg/(m^2 s)", "lb/(ft^2 s)"}},
    {7, "powerVolumeUnit", {"W/m^3", "Btu/(hr ft^3)", "mW/mm^3"}},
    {40, "massFlowratePerVolumeUnit", {"kg/(m^3 s)", "lb/(ft^3 s)"}},
    {37, "forceVolumeUnit", {"N/m^3", "lbf/ft^3"}},
    {12, "forceUnit", {"N", "lbf"}},
    {34, "htcaUnit", {"W/K", "Btu/(hr \260F)"}},
    {36, "pressureCoefficientUnit", {"m s", "ft s"}},
    {14, "massFlowrateUnit", {"kg/s", "lb/s"}},
    {35, "surfaceResistanceUnit", {"K m^2/W", "\260F ft^2 hr/Btu", "\260C in^2/W"}},
    {32, "reciprocalOfTimeUnit", {"1/s", "1/ms", "1/min", "1/hr", "1/day", "1/micro-s", "1/nano-s", "1/pico-s"}},
    {22, "expansivityUnit", {"1/K", "1/\260C", "1/\260F", "1/R"}},
    {33, "powerDissipationUnit", {"W/s", "(ft lbf)/s^2"}},
    {38, "powerDissipationAreaUnit", {"W/(s m^2)", "(ft lbf)/(s^2 ft^2)"}},
    {39, "powerDissipationVolumeUnit", {"W/(s m^3)", "(ft lbf)/(s^2 ft^3)"}},
    {30, "specificEnergyUnit", {"J/kg", "kJ/kg", "Btu/lb", "Cal/g"}},
    {65, "specificExtinctionCoeffUnit", {"m^2/kg", "m^2/g"}},
    {31, "specificPowerUnit", {"W/kg", "(ft lbf)/(lb s)"}},
    {9},  // volume
    {69, "electricalSurfaceResistanceUnit", {"Ohm m^2", "Ohm cm^2", "Ohm mm^2", "mOhm cm^2"}},
    {63},  // temperature gradient
    {43},  // plain number
    {48, "frequencyUnit", {"Hz", "kHz", "MHz", "GHz"}},
};

class UnitEnum;

// How a number names its unit. Owned beside the unit enumeration and outlives the numbers that point to it.
class UnitProxy {
 public:
  explicit UnitProxy(UnitEnum& unit) : unit_(unit) {}

  UnitEnum& getUnit() const { return unit_; }
  // As those of the unit.
  int fromSI(double& value) const;
  int toSI(double& value) const;

 private:
  UnitEnum& unit_;
};

// The chosen unit of one quantity. Stands for its own proxy where a number asks for one.
class UnitEnum : public EnumValue {
 public:
  UnitEnum(std::string_view name, unsigned kind) : EnumValue(6, name, ValueType::unit), kind_(kind) {}
  UnitEnum(DataSet& owner, unsigned id, std::string_view name, unsigned kind)
      : EnumValue(owner, id, name, ValueType::unit), kind_(kind) {}
  UnitEnum(const UnitEnum& other) : EnumValue(other), kind_(other.kind_) {}
  UnitEnum& operator=(const UnitEnum& other) {
    EnumValue::operator=(other);
    kind_ = other.kind_;
    return *this;
  }

  operator const UnitProxy*() const { return &proxy_; }

  // A unit that its list lacks, which a stored project or a host may name, is the base one.
  bool initValue(unsigned index) override;

  unsigned getUnitKind() const { return kind_; }
  unsigned getUnitIndex() const { return value; }
  int getUnitCategory() const;                     // 71 when the kind is unknown
  static int getUnitKindOfCategory(int category);  // the first of them; 58 when there is none
  bool isTranslatable() const override { return false; }

  // Convert in place from and to the base unit, in which the model holds the value, and answer as `convertUnits`. The
  // base unit is the SI unit, except for temperatures and their differences (degrees Celsius), angles (degrees), solar
  // time (hours) and copper thickness (ounces per square foot).
  int fromSI(double& value) const;
  int toSI(double& value) const;

 private:
  unsigned kind_;
  UnitProxy proxy_{*this};
};

// A proxy through which a unit can also be chosen, and that tells others: a listener of each choice, a registry of its
// own end.
class DynamicUnitProxy : public UnitProxy {
 public:
  using UnitProxy::UnitProxy;
  DynamicUnitProxy(const DynamicUnitProxy&) = delete;
  DynamicUnitProxy& operator=(const DynamicUnitProxy&) = delete;
  ~DynamicUnitProxy() {
    if (registry_) registry_(*this);
  }

  void setListener(std::function<void()> listener) { listener_ = std::move(listener); }
  void setRegistry(std::function<void(DynamicUnitProxy&)> registry) { registry_ = std::move(registry); }

  // The listener is told also when there is no such unit and the choice stays as it was.
  void setUnitIndex(unsigned index) {
    getUnit().setValue(index);
    if (listener_) listener_();
  }

 private:
  std::function<void()> listener_;
  std::function<void(DynamicUnitProxy&)> registry_;
};

ValueList makeUnitList(unsigned kind);

template <unsigned Kind>
class UnitOf : public Cloned<UnitOf<Kind>, UnitEnum> {
 public:
  static_assert(!unitKinds[Kind].key.empty(), "nobody chooses the unit of this quantity");
  static constexpr int category = unitKinds[Kind].category;

  explicit UnitOf(std::string_view name = unitKinds[Kind].key) : Cloned<UnitOf, UnitEnum>(name, Kind) {}
  UnitOf(DataSet& owner, unsigned id, std::string_view name = unitKinds[Kind].key)
      : Cloned<UnitOf, UnitEnum>(owner, id, name, Kind) {}

  const ValueList& getValueList() const override {
    static const ValueList list = makeUnitList(Kind);
    return list;
  }
};

using LengthUnit = UnitOf<0>;
using ConductivityUnit = UnitOf<1>;
using HeatXFerCoeffUnit = UnitOf<2>;
using TemperatureUnit = UnitOf<3>;
using ConductivityCoefficientUnit = UnitOf<4>;
using AngleUnit = UnitOf<5>;
using PressureUnit = UnitOf<6>;
using VolRateUnit = UnitOf<7>;
using AngularVelocityUnit = UnitOf<9>;
using PowerUnit = UnitOf<10>;
using NoiseUnit = UnitOf<11>;
using ResistanceUnit = UnitOf<12>;
using ThermalCapacitanceUnit = UnitOf<13>;
using DensityUnit = UnitOf<14>;
using SpecificHeatUnit = UnitOf<15>;
using InverseLengthUnit = UnitOf<16>;
using ElectricalResistanceUnit = UnitOf<17>;
using ElectricalResistanceCoeffUnit = UnitOf<18>;
using AccelerationUnit = UnitOf<19>;
using AreaUnit = UnitOf<20>;
using ConcentrationUnit = UnitOf<21>;
using CurrentUnit = UnitOf<22>;
using CurrentDensityUnit = UnitOf<23>;
using CurrentPerVolumeUnit = UnitOf<24>;
using TemperatureDifferenceUnit = UnitOf<25>;
using DiffusivityUnit = UnitOf<26>;
using DynamicViscosityUnit = UnitOf<27>;
using ViscosityCoefficientUnit = UnitOf<28>;
using MassUnit = UnitOf<31>;
using VelocityUnit = UnitOf<32>;
using PowerAreaUnit = UnitOf<33>;
using VoltageUnit = UnitOf<34>;
using TimeUnit = UnitOf<35>;
using MassFlowratePerAreaUnit = UnitOf<36>;
using PowerVolumeUnit = UnitOf<37>;
using MassFlowratePerVolumeUnit = UnitOf<38>;
using ForceVolumeUnit = UnitOf<39>;
using ForceUnit = UnitOf<40>;
using HeatXFerCoeffTimesAreaUnit = UnitOf<41>;
using PressureCoefficientUnit = UnitOf<42>;
using MassFlowrateUnit = UnitOf<43>;
using SurfaceResistanceUnit = UnitOf<44>;
using ReciprocalOfTimeUnit = UnitOf<45>;
using ExpansivityUnit = UnitOf<46>;
using PowerDissipationUnit = UnitOf<47>;
using PowerDissipationAreaUnit = UnitOf<48>;
using PowerDissipationVolumeUnit = UnitOf<49>;
using SpecificEnergyUnit = UnitOf<50>;
using SpecificExtinctionCoeffUnit = UnitOf<51>;
using SpecificPowerUnit = UnitOf<52>;
using ElectricalSurfaceResistanceUnit = UnitOf<54>;
using FrequencyUnit = UnitOf<57>;

}  // namespace zyndata
