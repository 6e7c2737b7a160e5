// How much pressure the air loses in a perforated plate, by its Reynolds number in the holes and the free-area ratio of
// the plate: the loss coefficient of the approaching air.
#pragma once

// Laminar below a Reynolds number of 30 and turbulent above some 100,000, with a smooth passage at either end of the
// range between them. The ratio lies above 0.
float computeLossCoefficient(float reynolds, float freeAreaRatio);

// The three laws themselves.
float laminarLossCoefficient(float reynolds, float freeAreaRatio);
float transitionLossCoefficient(float reynolds, float freeAreaRatio);
float turbulentLossCoefficient(float freeAreaRatio);
