// What the tests of line lists share.
#pragma once

#include <string>
#include <vector>

#include "grid/PRJGridList.h"

// Lets tests compare a grid list with plain values. positionsOf copies the list's positions in
// index order, while RecordingCreator stands in for an object that creates key points and keeps
// each call as a Face, comparable by value.
inline std::vector<float> positionsOf(const PRJGridList& list) {
  std::vector<float> positions;
  for (int i = 0; i < list.getNumPoints(); ++i) positions.push_back(list.getPosition(i));
  return positions;
}

// An object that notes what the grid tells it about its faces.
struct RecordingCreator : KeyPointCreator {
  struct Face {
    float position;
    int axis;
    std::optional<Side> side;
    friend bool operator==(const Face&, const Face&) = default;
  };

  // The new serial is what getKeyPointOrigin reports, in both serial places.
  explicit RecordingCreator(std::string name) : name(std::move(name)) { serial.makeNewSerial(); }

  Origin getKeyPointOrigin() const override { return {serial, serial, name}; }
  void addKeyPoints(float position, int axis, std::optional<Side> side) override {
    faces.push_back({position, axis, side});
  }
  void markThin(int axis, std::optional<Side> side, float distance) override {
    // Here the first member of a Face holds the distance, not a position.
    moved.push_back({distance, axis, side});
  }

  std::string name;
  ZYNSerial serial;
  std::vector<Face> faces, moved;
};
