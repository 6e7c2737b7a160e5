// The plain records of the objects of a board design, each as it lies in a PartRecord. An object reads and writes the
// fields that it knows; all other bytes stay as they were.
#pragma once

#include <cstddef>
#include <cstdint>

#include "base/EntityRecord.h"

// Stands first in each record below, so identity and rotation are found at the same offsets
// whatever the object is. The identity takes 52 bytes and the reserved word 4, which puts rotation
// at 56.
struct EDARecordHead {
  EntityRecord identity;
  uint32_t reserved = 0;
  uint32_t rotation = 0;  // quarter turns about the board's normal
};

// Of what has no more than that: vias, cans, potting compounds.
struct EDARecord {
  EDARecordHead head;
};

struct EDAFunctionalGroupRecord {
  // Counts the head as one field and each text as one: head, two texts, unit and value make 5.
  // Adding or removing a member changes it.
  static constexpr std::size_t fieldCount = 5;

  EDARecordHead head;
  // The texts fill bytes 60 to 125; two bytes of padding follow before the unit at 128.
  char primaryText[33] = {}, secondaryText[33] = {};
  uint32_t valueUnit = 0;
  double value = 0;
};

struct EDAThermalViaRecord {
  static constexpr std::size_t fieldCount = 7;

  EDARecordHead head;
  // The head ends at 60, but doubles are aligned to 8 here, so four bytes of padding come first.
  double realParameters[4] = {};
  uint32_t codeParameters[2] = {};
  uint8_t flagParameter = 0;
  // Three bytes of padding after the flag bring the first material to 108; the second follows 52
  // bytes later, at 160.
  EntityRecord platingMaterial, fillMaterial;  // known by their serials
  uint32_t parameterUnit = 0;
};

struct EDAHeatsinkRecord {
  EDARecordHead head;
  uint32_t interfaceType = 0;
};

struct EDAComponentRecord {
  static constexpr std::size_t fieldCount = 10;

  EDARecordHead head;
  double caseTemperatureLimit = 75, junctionTemperatureLimit = 90;
  uint32_t temperatureUnit = 0;
  // Three texts of 33 bytes from 84 on end at 183, so the flag after them fills the last byte
  // before modelCode at 184.
  char packageName[33] = {}, partNumber[33] = {}, referenceDesignator[33] = {};
  uint8_t solvesFixedTemperature = 0;
  uint32_t modelCode = 6;
  uint8_t isIgnored = 0;
};

struct EDABoardRecord {
  EDARecordHead head;
  uint32_t modellingLevel = 1, mountType = 0;
  // Starts at 72, since the two words before it end at 68.
  double standoff = 0, boardOffset = 0, connectorHeight = 0, connectorWidth = 0;  // metres
  uint32_t lengthUnit = 0;
};

struct EDALayerAssemblyRecord {
  EDARecordHead head;
  uint8_t isEquispaced = 1;
};

struct EDALayerRecord {
  EDARecordHead head;
  uint32_t kind = 0;
  // Ends at 116, so the value after it is moved to 120.
  EntityRecord dielectricMaterial;  // known by its serial
  double value = 0;
};

// These checks stop the build when a reordered, resized or inserted member moves a field that is
// read by its offset. They don't name each member: partNumber, for one, is held only by its
// neighbours.
static_assert(offsetof(EDARecordHead, rotation) == 56 && sizeof(EDARecordHead) == 60);
static_assert(offsetof(EDAFunctionalGroupRecord, secondaryText) == 93);
static_assert(offsetof(EDAFunctionalGroupRecord, valueUnit) == 128);
static_assert(offsetof(EDAFunctionalGroupRecord, value) == 136);
static_assert(offsetof(EDAThermalViaRecord, realParameters) == 64);
static_assert(offsetof(EDAThermalViaRecord, codeParameters) == 96);
static_assert(offsetof(EDAThermalViaRecord, flagParameter) == 104);
static_assert(offsetof(EDAThermalViaRecord, platingMaterial) == 108);
static_assert(offsetof(EDAThermalViaRecord, fillMaterial) == 160);
static_assert(offsetof(EDAThermalViaRecord, parameterUnit) == 212);
static_assert(offsetof(EDAHeatsinkRecord, interfaceType) == 60);
static_assert(offsetof(EDAComponentRecord, caseTemperatureLimit) == 64);
static_assert(offsetof(EDAComponentRecord, temperatureUnit) == 80);
static_assert(offsetof(EDAComponentRecord, packageName) == 84);
static_assert(offsetof(EDAComponentRecord, referenceDesignator) == 150);
static_assert(offsetof(EDAComponentRecord, solvesFixedTemperature) == 183);
static_assert(offsetof(EDAComponentRecord, modelCode) == 184 && offsetof(EDAComponentRecord, isIgnored) == 188);
static_assert(offsetof(EDABoardRecord, modellingLevel) == 60 && offsetof(EDABoardRecord, standoff) == 72);
static_assert(offsetof(EDABoardRecord, lengthUnit) == 104);
static_assert(offsetof(EDALayerAssemblyRecord, isEquispaced) == 60);
static_assert(offsetof(EDALayerRecord, dielectricMaterial) == 64 && offsetof(EDALayerRecord, value) == 120);
