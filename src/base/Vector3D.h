// A point or a direction in the model, in metres, and a point within a plane. Vectors are equal when their coordinates
// are nearly equal. Division by nearly nothing gives the zero vector, never an infinity.
#pragma once

#include <cmath>
#include <ostream>

#include "base/NearlyEqual.h"

struct Vector3D {
  double x = 0, y = 0, z = 0;

  double& operator[](int index) { return index == 0 ? x : index == 1 ? y : z; }
  double operator[](int index) const { return index == 0 ? x : index == 1 ? y : z; }

  Vector3D& operator+=(const Vector3D& v) { return *this = {x + v.x, y + v.y, z + v.z}; }
  Vector3D& operator-=(const Vector3D& v) { return *this = {x - v.x, y - v.y, z - v.z}; }
  Vector3D& operator*=(double factor) { return *this = {x * factor, y * factor, z * factor}; }
  Vector3D& operator/=(double divisor) {
    return *this = nearlyZero(divisor) ? Vector3D{} : Vector3D{x / divisor, y / divisor, z / divisor};
  }

  friend Vector3D operator+(Vector3D a, const Vector3D& b) { return a += b; }
  friend Vector3D operator-(Vector3D a, const Vector3D& b) { return a -= b; }
  friend Vector3D operator-(const Vector3D& v) { return {-v.x, -v.y, -v.z}; }
  friend Vector3D operator*(Vector3D v, double factor) { return v *= factor; }
  friend Vector3D operator*(double factor, Vector3D v) { return v *= factor; }
  friend Vector3D operator/(Vector3D v, double divisor) { return v /= divisor; }

  double dot(const Vector3D& v) const { return x * v.x + y * v.y + z * v.z; }
  Vector3D cross(const Vector3D& v) const { return {y * v.z - z * v.y, z * v.x - x * v.z, x * v.y - y * v.x}; }
  double length() const { return std::sqrt(dot(*this)); }
  Vector3D normalized() const { return *this / length(); }

  friend bool operator==(const Vector3D& a, const Vector3D& b) {
    return nearlyEqual(a.x, b.x) && nearlyEqual(a.y, b.y) && nearlyEqual(a.z, b.z);
  }
  friend std::ostream& operator<<(std::ostream& out, const Vector3D& v) {
    return out << "[ " << v.x << ", " << v.y << ", " << v.z << " ]";
  }
};

// The vector on a line of its own.
inline std::ostream& printVector3D(std::ostream& out, const Vector3D& v) { return out << v << std::endl; }

struct Point2D {
  double x = 0, y = 0;

  friend std::ostream& operator<<(std::ostream& out, const Point2D& p) {
    return out << '(' << p.x << ',' << p.y << ')';
  }
};
