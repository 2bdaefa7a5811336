#include "engine/text/distance_field.h"

#include <algorithm>
#include <cmath>

namespace engine {
namespace {

template <class T>
struct Grid {
  T* first;
  int width, height;
  int toNextColumn, toNextRow;  // steps in memory
  T& At(int x, int y) const { return first[x * toNextColumn + y * toNextRow]; }
  Grid Transposed() const { return {first, height, width, toNextRow, toNextColumn}; }
};

constexpr float kEdge = 127.5f;  // the value of a pixel that is half inside the shape

// Finds the points where the shape's edge crosses a row of pixels, from left to right. Whole numbers are the centres of pixels.
void FindCrossings(const Grid<const std::uint8_t>& drawn, int y, std::vector<float>& crossings) {
  crossings.clear();
  float previous = -kEdge;  // outside the drawing everything is empty
  for (int x = 0; x <= drawn.width; ++x) {
    float here = x < drawn.width ? static_cast<float>(drawn.At(x, y)) - kEdge : -kEdge;
    if ((previous < 0) != (here < 0)) crossings.push_back(static_cast<float>(x) - here / (here - previous));
    previous = here;
  }
}

// Calculates for each pixel of the result the squared distance to the nearest crossing in any row, and stores it in `squares`
// if it is less than the value there. Distances are in pixels of the drawing.
// `border` is the width of the result's border in the same pixels. It is also the largest distance that the result can store.
void MeasureToCrossingsInRows(const Grid<const std::uint8_t>& drawn, const Grid<float>& squares, int scale, int border) {
  // Returns the pixel of the drawing at the centre of a pixel of the result. It may lie in the border around the drawing.
  auto toDrawing = [=](int pixel) { return pixel * scale + scale / 2 - border; };
  const float farthest = static_cast<float>(border * border);
  const int columns = squares.width;

  // For each row of the drawing and each column of the result: the squared distance along the row to the nearest crossing.
  std::vector<float> inRow(static_cast<std::size_t>(drawn.height) * columns, farthest), crossings;
  for (int y = 0; y < drawn.height; ++y) {
    FindCrossings(drawn, y, crossings);
    if (crossings.empty()) continue;
    auto nearest = crossings.begin();
    for (int column = 0; column < columns; ++column) {
      float x = static_cast<float>(toDrawing(column));
      while (nearest + 1 < crossings.end() && std::abs(nearest[1] - x) <= std::abs(*nearest - x)) ++nearest;
      inRow[static_cast<std::size_t>(y) * columns + column] = (*nearest - x) * (*nearest - x);
    }
  }

  std::vector<float> best(columns);
  for (int row = 0; row < squares.height; ++row) {
    const int middle = toDrawing(row);
    std::fill(best.begin(), best.end(), farthest);
    for (int y = std::max(0, middle - border); y < std::min(drawn.height, middle + border); ++y) {
      const float betweenRows = static_cast<float>((y - middle) * (y - middle));
      const float* line = &inRow[static_cast<std::size_t>(y) * columns];
      for (int column = 0; column < columns; ++column) best[column] = std::min(best[column], line[column] + betweenRows);
    }
    for (int column = 0; column < columns; ++column) {
      float& square = squares.At(column, row);
      square = std::min(square, best[column]);
    }
  }
}

}  // namespace

DistanceField MakeDistanceField(const std::uint8_t* drawn, int width, int height, int pitch, int scale, int spread) {
  DistanceField field;
  field.width = (width + scale - 1) / scale + 2 * spread;
  field.height = (height + scale - 1) / scale + 2 * spread;
  const int border = spread * scale;
  std::vector<float> squares(static_cast<std::size_t>(field.width) * field.height, static_cast<float>(border * border));
  const Grid<const std::uint8_t> drawing = {drawn, width, height, 1, pitch};
  const Grid<float> result = {squares.data(), field.width, field.height, 1, field.width};
  MeasureToCrossingsInRows(drawing, result, scale, border);
  MeasureToCrossingsInRows(drawing.Transposed(), result.Transposed(), scale, border);  // in columns

  field.distances.resize(squares.size());
  for (int y = 0; y < field.height; ++y)
    for (int x = 0; x < field.width; ++x) {
      std::size_t at = static_cast<std::size_t>(y) * field.width + x;
      int drawnX = x * scale + scale / 2 - border, drawnY = y * scale + scale / 2 - border;
      bool inside = drawnX >= 0 && drawnX < width && drawnY >= 0 && drawnY < height && drawing.At(drawnX, drawnY) > kEdge;
      float distance = std::sqrt(squares[at]) / static_cast<float>(border);  // 0 .. 1
      const float value = kEdge + kEdge * (inside ? distance : -distance);
      field.distances[at] = static_cast<std::uint8_t>(value + 0.5f);  // rounds, much faster than std::round
    }
  return field;
}

}  // namespace engine
