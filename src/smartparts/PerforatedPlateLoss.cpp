/*
 * Picks a law for the loss coefficient by the logarithm of the Reynolds number and blends
 * neighbouring laws where they meet, so that the result has no jumps. The middle law takes its
 * constants from a table, interpolated for the given free-area ratio; the two others are plain
 * formulas.
 */
#include "smartparts/PerforatedPlateLoss.h"

#include <algorithm>
#include <cmath>
#include <iterator>

namespace {

// Measured: K = A / Re + B / Re^n.
struct LossRow {
  float freeAreaRatio, a, b, n;
};
// Has to stay in ascending order of the ratio, since `rowFor` searches it by halves. `a` and `b`
// have to be above 0, because their logarithms are taken. As `n` is negative, the second term
// grows with the Reynolds number.
constexpr LossRow lossTable[] = {
    {0.01f, 700000, 2500, -0.096f}, {0.1f, 4300, 97, -0.077f},       {0.2f, 890, 24, -0.058f},
    {0.3f, 370, 8.7f, -0.067f},     {0.4f, 197, 3.2f, -0.077f},      {0.5f, 108, 1.2f, -0.1f},
    {0.6f, 58, 0.44f, -0.13f},      {0.7f, 30, 0.19f, -0.14f},       {0.8f, 14, 0.084f, -0.14f},
    {0.9f, 6.3f, 0.02f, -0.16f},    {0.95f, 3.2f, 0.000001f, -0.2f}, {1, 1, 0.001f, -0.2f}};

// For a ratio of 0.25, between the rows for 0.2 and 0.3, `part` is about 0.55 and gives an `a` of
// about 549, while `n` is halfway at -0.0625. A ratio that is in the table gets its own row.
LossRow rowFor(float ratio) {
  const auto* const high = std::ranges::upper_bound(lossTable, ratio, {}, &LossRow::freeAreaRatio);
  // Ratios below 0.01 use the first row, and those from 1 on the last. Both tests also keep the
  // code from reading outside the table.
  if (high == std::begin(lossTable)) return *high;
  const LossRow& low = *std::prev(high);
  if (high == std::end(lossTable)) return low;
  const auto between = [](float from, float to, float part) {  // on a logarithmic scale
    return std::pow(10.f, std::lerp(std::log10(from), std::log10(to), part));
  };
  const float from = std::log10(low.freeAreaRatio),
              part = (std::log10(ratio) - from) / (std::log10(high->freeAreaRatio) - from);
  const float linear = (ratio - low.freeAreaRatio) / (high->freeAreaRatio - low.freeAreaRatio);
  return {ratio, between(low.a, high->a, part), between(low.b, high->b, part), std::lerp(low.n, high->n, linear)};
}

}  // namespace

float laminarLossCoefficient(float reynolds, float ratio) { return 33 / (ratio * ratio) / reynolds; }

float transitionLossCoefficient(float reynolds, float ratio) {
  const LossRow row = rowFor(ratio);
  return row.a / reynolds + row.b / std::pow(reynolds, row.n);
}

// A ratio of 0.5 gives about 4 and a ratio of 1 gives 0. Above 1 the root has no real value.
float turbulentLossCoefficient(float ratio) {
  const double loss = 0.707 * std::sqrt(1 - ratio) + 1 - ratio;
  return static_cast<float>(loss * loss / (ratio * ratio));
}

float computeLossCoefficient(float reynolds, float ratio) {
  const float exponent = std::log10(reynolds);
  const float laminarEnd = std::log10(30.f) - 0.01f, transitionStart = std::log10(30.f) + 0.01f;
  constexpr float transitionEnd = 4.5f, turbulentStart = 5.5f;
  // Linear in the exponent, from the value of one law at the start to that of the next at the end.
  // At a Reynolds number of 100,000 the exponent is 5, so the result is the mean of the transition
  // law at 4.5 and the turbulent one: about 3.7 for a ratio of 0.5.
  const auto passage = [exponent](float start, float end, float from, float to) {
    return std::lerp(from, to, (exponent - start) / (end - start));
  };
  // Takes the exponent, not the Reynolds number: the blends need the laws at the fixed ends of a
  // passage.
  const auto transitionAt = [ratio](float at) { return transitionLossCoefficient(std::pow(10.f, at), ratio); };
  if (exponent < laminarEnd) return laminarLossCoefficient(reynolds, ratio);
  if (exponent < transitionStart) {
    return passage(laminarEnd, transitionStart, laminarLossCoefficient(std::pow(10.f, laminarEnd), ratio),
                   transitionAt(transitionStart));
  }
  if (exponent < transitionEnd) return transitionLossCoefficient(reynolds, ratio);
  const float turbulent = turbulentLossCoefficient(ratio);
  return exponent < turbulentStart ? passage(transitionEnd, turbulentStart, transitionAt(transitionEnd), turbulent)
                                   : turbulent;
}
