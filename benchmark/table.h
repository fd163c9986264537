#pragma once

// Rows that are measured against each other. Machines are noisy, so the rows take turns in short rounds, and
// a row's ratio is the median of its ratios to the reference row of the same round.

#include <functional>
#include <string>
#include <vector>

namespace benchmark {

struct Row {
    std::string name;
    std::function<void()> step;      // what is timed
    std::function<void()> prepare{}; // before each step, not timed
    double units = 1;                // how many frames, calls or drawables one step stands for
    std::string reference{};         // the name of the row to compare with; the first row when empty
};

// Prints for each row the median time of a unit, the units a second, the ratio of its time to the
// reference's, and how often this thread allocates for a unit.
void measure(const std::string& title, const std::vector<Row>& rows);

} // namespace benchmark
