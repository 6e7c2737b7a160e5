// The choices of what a project solves: its model, turbulence, sun, visibility through smoke, and export.
#pragma once

#include "data/CodedEnum.h"

namespace zyndata {

// The value is an index into rows, not the model's code. The two happen to be equal here, but the
// tests below depend on the order of the rows.
struct ModelSolutionTypeEnum : CodedEnum<ModelSolutionTypeEnum> {
  using CodedEnum::CodedEnum;
  static constexpr std::string_view defaultKey = "typeOfSolution";
  static constexpr EnumRow rows[] = {{"flowAndHeatTransfer", 0}, {"flowOnly", 1}, {"conductionOnly", 2}};
  static constexpr auto otherCode = noCode;

  // Index 1 is the second row, flowOnly. Moving the rows would change the meaning of this test
  // without any error from the compiler.
  bool isFlowOnly() const { return value == 1; }
  bool isConductionOnly() const { return value == 2; }
};

struct ModelDimensionalityTypeEnum : CodedEnum<ModelDimensionalityTypeEnum> {
  using CodedEnum::CodedEnum;
  static constexpr std::string_view defaultKey = "typeOfDimensionality";
  static constexpr EnumRow rows[] = {{"2Dimensional", 0}, {"3Dimensional", 1}};
  static constexpr unsigned otherIndex = 1;
  static constexpr auto otherCode = noCode;
};

struct ModelRadiationTypeEnum : CodedEnum<ModelRadiationTypeEnum> {
  using CodedEnum::CodedEnum;
  static constexpr std::string_view defaultKey = "typeOfRadiation";
  static constexpr EnumRow rows[] = {{"radiationOff", 0}, {"radiationOn", 1}, {"radiationOnHighAccuracy", 2}};
  static constexpr auto otherCode = noCode;
};

struct JouleHeatingEnum : CodedEnum<JouleHeatingEnum> {
  using CodedEnum::CodedEnum;
  static constexpr std::string_view defaultKey = "jouleHeating";
  // The model's codes are truth values: index 0 stands for false and index 1 for true.
  static constexpr EnumRow rows[] = {{"jouleHeatingOff", false}, {"jouleHeatingOn", true}};
};

// Two codes of the model stand for turbulent flow, of which each product writes its own.
struct TurbulenceTypeEnum : CodedEnum<TurbulenceTypeEnum> {
  using CodedEnum::CodedEnum;
  static constexpr std::string_view defaultKey = "turbulenceType";
  // Index and code run in opposite directions: turbulent is index 0 with code 1, laminar is index
  // 1 with code 0.
  static constexpr EnumRow rows[] = {{"turbulent", 1}, {"laminar", 0}};
  static constexpr auto otherCode = noCode;
  // Hides the function of the base, which it still calls for laminar.
  static int modelValueFromIndex(unsigned index);

  // Compares the index, so 1 means laminar here although the model's code for laminar is 0.
  bool isLaminar() const { return value == 1; }
};

// The first two models have names of their own outside the main product.
struct TurbulenceModelEnum : CodedEnum<TurbulenceModelEnum> {
  using CodedEnum::CodedEnum;
  static constexpr std::string_view defaultKey = "turbulenceModel";
  // Codes start at 1 and indices at 0, so automaticAlgebraic has index 1 and code 2. The list of
  // other names in the source file keeps the same codes in the same order, so that a choice means
  // the same model under either name.
  static constexpr EnumRow rows[] = {{"revisedAlgebraic", 1}, {"automaticAlgebraic", 2}, {"lvelKEpsilon", 3}};
  static constexpr unsigned otherIndex = 1;
  static constexpr auto otherCode = noCode;
  static std::vector<ValueList> lists();
  // Gives a position in what lists() returns, so the order of the two lists there matters.
  unsigned listInForce() const;
};

struct AngleMeasuredFromEnum : ShapedEnum<AngleMeasuredFromEnum> {
  using ShapedEnum::ShapedEnum;
  // The codes are one above the indices: zAxis has index 2 and code 3.
  static constexpr EnumRow rows[] = {{"xAxis", 1}, {"yAxis", 2}, {"zAxis", 3}};

  // Of this setting alone.
  void setValueSecondText(const Reason& reason) {
    // Puts the reason on each entry without making it unavailable; setAllValuesAvailable does that
    // separately.
    for (EnumValueEntry& entry : ownList()) entry.unavailableReason = reason;
  }
  void setAllValuesAvailable(bool available) {
    for (EnumValueEntry& entry : ownList()) entry.available = available;
  }
};

struct SolarCalculationTypeEnum : CodedEnum<SolarCalculationTypeEnum> {  // whether the intensity follows the clouds
  using CodedEnum::CodedEnum;
  static constexpr std::string_view defaultKey = "solarCalculationType";
  static constexpr EnumRow rows[] = {{"cloudiness", true}, {"solarIntensity", false}};
  static constexpr auto otherCode = noCode;

  // Tests for index 0, whose code is true. Comparing with the code instead would give the opposite
  // answer.
  bool isByCloudiness() const { return value == 0; }
};

// Both constants of the visibility through smoke are known for two cases, or given by the user.
struct ProportionalityConstantTypeEnum : CodedEnum<ProportionalityConstantTypeEnum> {
  using CodedEnum::CodedEnum;
  static constexpr std::string_view defaultKey = "proportionalityConstantType";
  static constexpr EnumRow rows[] = {
      {"illuminatedSigns", 0}, {"reflectingSigns", 1}, {"userDefinedProportionalityConstant", 2}};
  // Goes by the index of the first two rows: reflectingSigns, index 1, has 3. The user's own
  // choice, index 2, has no entry, so an index needs checking before it is used here.
  static constexpr double predefined[] = {8, 3};
  static constexpr auto otherCode = noCode;
};
struct SpecificExtinctionCoefficientTypeEnum : CodedEnum<SpecificExtinctionCoefficientTypeEnum> {
  using CodedEnum::CodedEnum;
  static constexpr std::string_view defaultKey = "specificExtinctionCoefficientType";
  static constexpr EnumRow rows[] = {
      {"smolderingCombustion", 0}, {"flamingCombustion", 1}, {"userDefinedSpecificExtinctionCoefficient", 2}};
  // Matches the first two rows in order, so flamingCombustion at index 1 gives 7600. Index 2 lies
  // past the end.
  static constexpr double predefined[] = {4300, 7600};  // m^2/kg
  static constexpr unsigned otherIndex = 1;
  static constexpr auto otherCode = noCode;
};

struct BciRomExportFormatEnum : CodedEnum<BciRomExportFormatEnum> {
  using CodedEnum::CodedEnum;
  static constexpr std::string_view defaultKey = "bciRomExportFormat";
  static constexpr EnumRow rows[] = {{"matrices", 0}, {"fmu", 1}, {"vhdlAms", 2}};

  std::string_view getFileFilter() const {
    constexpr std::string_view filters[] = {"Matrices Files (*.zip)", "FMU (Co-Simulation) Files (*.zip)",
                                            "VHDL-AMS Files (*.zip)"};
    // The filters stand in the order of rows, so fmu at index 1 gets the second one. An index past
    // the end falls back to the filter for matrices.
    return filters[value < std::size(filters) ? value : 0];
  }
};

}  // namespace zyndata
