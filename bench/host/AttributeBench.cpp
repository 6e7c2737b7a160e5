// Scripts bring curves of thousands of points, and attributes by the thousand.
#include "commands/CommandManager.h"
#include "host/HeadlessHost.h"
#include "support/AtTwoSizes.h"
#include "support/ScriptRun.h"

namespace {

constexpr int64_t small = 1'000, large = 10'000;

// elementOf gets the index as text and may ignore it. The curve below uses it as x, so its points
// are 0, 1, 2 and so on.
std::string repeated(int64_t count, const auto& elementOf) {
  std::string script;
  for (int64_t i = 0; i < count; ++i) script += elementOf(std::to_string(i));
  return script;
}

const AtTwoSizes settingCurve("attributes/points of a curve by script", small, large, [](benchmark::State& state) {
  HeadlessHost host;
  zyncmd::CommandManager commands(host);
  // Runs once, before timing: it creates attribute a and sets the two properties that select a
  // profile, so that the loop times only the curve.
  ScriptRun(commands,
            "<create_attribute attribute_type='surface_exchange' id='a'/>"
            "<modify_attribute property_name='heatTransferMethod' new_value='volume'><attribute_name name='a'/>"
            "</modify_attribute><modify_attribute property_name='volumeCoefficientType' new_value='specifiedProfile'>"
            "<attribute_name name='a'/></modify_attribute>");
  const std::string script =
      "<curve_modify_attribute property_name='surfaceExchangeChart'><attribute_name name='a'/>" +
      repeated(state.range(), [](const std::string& i) { return "<curve_point x='" + i + "' y='1'/>"; }) +
      "</curve_modify_attribute>";
  for (auto _ : state) ScriptRun(commands, script);
});

// The flush is the last command of the script, so it is timed together with the creations. Host
// and manager stay the same for all passes.
const AtTwoSizes creating("attributes/create and flush", small, large, [](benchmark::State& state) {
  const std::string script =
      repeated(state.range(), [](const std::string&) { return "<create_attribute attribute_type='thermal'/>"; }) +
      "<flush_attribute/>";
  HeadlessHost host;
  zyncmd::CommandManager commands(host);
  for (auto _ : state) ScriptRun(commands, script);
});

void modifyOne(benchmark::State& state) {
  HeadlessHost host;
  zyncmd::CommandManager commands(host);
  ScriptRun(commands,
            repeated(state.range(), [](const std::string&) { return "<create_attribute attribute_type='thermal'/>"; }));
  bool isHot = false;
  for (auto _ : state) {
    // Switches between 2 and 1, so that each pass brings a value other than the last one. The
    // attributes were created without names, so the script relies on Thermal:7 being a name that
    // the host gives out by itself.
    isHot = !isHot;
    ScriptRun(commands, std::string("<modify_attribute property_name='totalPower' new_value='") + (isHot ? "2" : "1") +
                            "'><attribute_name type='thermal' name='Thermal:7'/></modify_attribute>");
  }
}
BENCHMARK(modifyOne)->Name("attributes/modify one among many")->Arg(small)->Arg(large);

}  // namespace
