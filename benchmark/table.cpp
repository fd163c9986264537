/*
 * Times rows against each other and prints them as a table. After one discarded round for each
 * row, measure lets all rows run once in every round, so that sample number n of any two rows
 * comes from about the same moment. The printed figures are medians over the rounds, and ratios
 * are formed within a round before their median is taken.
 */
#include "benchmark/table.h"

#include "testing/engine/allocation_count.h"

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <stdexcept>

namespace benchmark {

namespace {

using Clock = std::chrono::steady_clock;

// An odd number, so the median is a real middle value: index 10 of 21. Each row runs for at least
// 21 x 40 = 840 milliseconds.
constexpr int roundCount = 21;
constexpr std::chrono::milliseconds roundLength(40);

// For one unit, in each round.
struct Samples {
    std::vector<double> seconds;
    std::vector<double> allocations;
};

// Repeats a row's step until the round is over and adds one sample for each unit. The step runs at
// least once, even when it takes longer than a round. The round's length includes prepare, so a
// slow prepare leaves fewer steps.
void runRound(const Row& row, Samples& samples) {
    std::chrono::duration<double> passed{};
    std::size_t allocations = 0;
    double units = 0;
    const Clock::time_point end = Clock::now() + roundLength;
    do {
        if (row.prepare)
            row.prepare();
        // Both readings follow prepare, so its time and allocations do not count.
        const std::size_t allocationsBefore = zel_testing::getAllocationCount();
        const Clock::time_point start = Clock::now();
        row.step();
        passed += Clock::now() - start;
        allocations += zel_testing::getAllocationCount() - allocationsBefore;
        units += row.units;
    } while (Clock::now() < end);
    // Ten steps of 2,000 units that take 0.04 seconds together give 0.04 / 20,000, or 2
    // microseconds a unit.
    samples.seconds.push_back(passed.count() / units);
    samples.allocations.push_back(double(allocations) / units);
}

// Takes a copy, because sorting would otherwise break the order of the rounds that ratioOf relies
// on. The values must not be empty.
double medianOf(std::vector<double> values) {
    std::ranges::sort(values);
    return values[values.size() / 2];
}

// Divides round by round, so a slowdown that hits both rows cancels out: 2 to 1 and, in a slow
// round, 4 to 2 are both a ratio of 2. The reference must have as many rounds as the row.
double ratioOf(const Samples& row, const Samples& reference) {
    std::vector<double> ratios(row.seconds.size());
    std::ranges::transform(row.seconds, reference.seconds, ratios.begin(), std::divides());
    return medianOf(ratios);
}

// Without a name the first row is the reference, and so its own. If rows share a name, the first
// of them is taken.
std::size_t findReference(const std::vector<Row>& rows, const Row& row) {
    if (row.reference.empty())
        return 0;
    const auto reference = std::ranges::find(rows, row.reference, &Row::name);
    if (reference == rows.end())
        throw std::invalid_argument("There is no row \"" + row.reference + "\" to compare with.");
    return std::size_t(reference - rows.begin());
}

} // namespace

void measure(const std::string& title, const std::vector<Row>& rows) {
    Samples warmingUp; // until everything is uploaded and compiled
    for (const Row& row : rows)
        runRound(row, warmingUp);

    std::vector<Samples> samples(rows.size());
    for (int round = 0; round < roundCount; ++round)
        for (std::size_t i = 0; i < rows.size(); ++i)
            runRound(rows[i], samples[i]);

    std::printf("\n%-50s%14s%12s%13s%8s  to\n", title.c_str(), "microseconds", "a second", "allocations",
                "ratio");
    for (std::size_t i = 0; i < rows.size(); ++i) {
        const std::size_t reference = findReference(rows, rows[i]);
        const double seconds = medianOf(samples[i].seconds);
        std::printf("  %-48s%14.3f%12.0f%13.1f%8.2f  %s\n", rows[i].name.c_str(), seconds * 1e6, 1 / seconds,
                    medianOf(samples[i].allocations), ratioOf(samples[i], samples[reference]),
                    reference == i ? "itself" : rows[reference].name.c_str());
    }
    // Shows the finished table before the next measurement starts, also when the output goes to a
    // file or a pipe.
    std::fflush(stdout);
}

} // namespace benchmark
