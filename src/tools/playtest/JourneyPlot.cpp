/*
 * Draws a journey as an SVG picture made of panels in two columns, each with its own axes and one
 * or more curves. PlotOf describes the panels and hands them to a Drawing, which appends their
 * markup to one body in the order of the calls. Finish puts the frame around it last, because the
 * height depends on how many panels were added. All panels share the scale of time, while each
 * finds its own scale of values.
 */
#include "tools/playtest/JourneyPlot.h"

#include <algorithm>
#include <cmath>
#include <functional>

#include "engine/core/Format.h"

namespace {
// Lengths are in units of the SVG's viewBox; finest is the least distance between two drawn points
// of a curve.
constexpr double panelWidth = 440, panelHeight = 150, gap = 60, left = 50, top = 30, finest = 2;
constexpr int32_t columns = 2;

/// One curve: what it shows at each sample.
struct Curve {
  const char* Color;
  std::function<double(const Journey::Sample&)> Value;
};

struct Panel {
  std::string Title;
  bool IsLogarithmic = false;
  std::vector<Curve> Curves;
};

class Drawing {
public:
  explicit Drawing(const Journey& journey) : _journey(journey) {}

  void Add(const Panel& panel);
  std::string Finish() const {
    // Rounds up, so that a row that is only half full still gets its room: 5 panels take 3 rows.
    const int32_t rows = (_count + columns - 1) / columns;
    return Format(
               "<svg xmlns=\"http://www.w3.org/2000/svg\" viewBox=\"0 0 {0} {1}\" font-family=\"sans-serif\" "
               "font-size=\"11\" fill=\"#444\">\n<rect width=\"100%\" height=\"100%\" fill=\"#fff\"/>\n",
               columns * (panelWidth + gap) + left / 2, rows * (panelHeight + gap) + top) +
           _body + "</svg>\n";
  }

private:
  /// Each day takes the same room, and its play spreads over that.
  double XOf(const Journey::Moment& moment) const {
    // Both divisors have to be above 0. With 36000 s over 10 days, perDay is 3600; a moment at
    // 9000 s is 2.5 days in, a quarter of the width, and lands at 110.
    const double perDay = _journey.End.Played / _journey.End.Day;
    return moment.Played / perDay / _journey.End.Day * panelWidth;
  }
  void AddAxes(const Panel& panel, double most, const std::function<double(double)>& heightOf);
  void AddLine(const std::string& points, const char* color) {
    _body += Format("<polyline points=\"{0}\" fill=\"none\" stroke=\"{1}\" stroke-width=\"1.5\"/>\n", points, color);
  }

  const Journey& _journey;
  std::string _body;
  int32_t _count = 0;
};

void Drawing::Add(const Panel& panel) {
  // Starts at 1, so that a panel with nothing but zeros divides neither by 0 nor by the logarithm
  // of 1.
  double most = 1;
  for (auto& sample : _journey.Samples) {
    for (auto& curve : panel.Curves) most = std::max(most, curve.Value(sample));
  }
  // The y axis of SVG points down, hence 1 - share. The + 1 puts a value of 0 on the base line of
  // a logarithmic panel: with most at 9999, a value of 99 gives 2 / 4 and lies at half the height.
  auto heightOf = [&](double value) {
    const double share =
        panel.IsLogarithmic ? std::log10(std::max(value, 0.0) + 1) / std::log10(most + 1) : value / most;
    return panelHeight * (1 - share);
  };
  // Uses the count before it goes up: the third panel has _count 2, so column 0 and row 1, and
  // moves to (50, 240).
  _body += Format("<g transform=\"translate({0} {1})\">\n", left + _count % columns * (panelWidth + gap),
                  top + _count / columns * (panelHeight + gap));
  ++_count;
  AddAxes(panel, most, heightOf);
  for (auto& curve : panel.Curves) {
    std::string points;
    // Lets the first sample through even at x = 0. After it, samples less than 2 units to the
    // right of the last drawn one are skipped, which keeps long journeys small.
    double drawnUntil = -finest;
    for (auto& sample : _journey.Samples) {
      const double x = XOf(sample.At);
      if (x < drawnUntil + finest) continue;
      drawnUntil = x;
      points += Format("{0:F1},{1:F1} ", x, heightOf(curve.Value(sample)));
    }
    AddLine(points, curve.Color);
  }
  _body += "</g>\n";
}

void Drawing::AddAxes(const Panel& panel, double most, const std::function<double(double)>& heightOf) {
  _body += Format("<text y=\"-8\" font-size=\"13\" font-weight=\"bold\">{0}</text>\n", panel.Title);
  // Steps are multiples of 10 that give about five lines: most at 230 gives 4.6, rounded up to 5,
  // so a line at each 50.
  const double step = panel.IsLogarithmic ? 0 : std::max(1.0, std::ceil(most / 5 / 10) * 10);
  // A logarithmic axis can't multiply its way up from 0, so it starts at 1 and goes on with 100
  // and 10000, labelled 1, 1e2 and 1e4.
  for (double value = panel.IsLogarithmic ? 1 : 0; value <= most;
       value = panel.IsLogarithmic ? value * 100 : value + step) {
    const double y = heightOf(value);
    _body += Format("<path d=\"M0 {0:F1}H{1}\" stroke=\"#ddd\"/>", y, panelWidth);
    _body += Format("<text x=\"-5\" y=\"{0:F1}\" text-anchor=\"end\">", y + 4);
    _body += (panel.IsLogarithmic && value > 1 ? Format("1e{0:F0}", std::log10(value)) : Format("{0:F0}", value)) +
             "</text>\n";
  }
  // Keeps the labels from crowding: 30 days are marked at every second one, and anything below 28
  // at each.
  const int32_t days = _journey.End.Day, each = std::max(1, days / 14);
  for (int32_t day = 0; day <= days; day += each)
    _body += Format("<text x=\"{0:F1}\" y=\"{1}\" text-anchor=\"middle\">{2}</text>\n", panelWidth * day / days,
                    panelHeight + 14, day);
}
}  // namespace

std::string PlotOf(const Journey& journey) {
  Drawing drawing(journey);
  drawing.Add({"Stage: the best (blue) and the present one",
               false,
               {{"#f0a030", [](auto& sample) { return double(sample.Stage); }},
                {"#3070c0", [](auto& sample) { return double(sample.Best); }}}});
  drawing.Add({"Power", true, {{"#c04040", [](auto& sample) { return double(sample.Power); }}}});
  drawing.Add({"Hero level", false, {{"#7050b0", [](auto& sample) { return double(sample.HeroLevel); }}}});
  for (size_t i = 0; i < journey.Currencies.size(); ++i) {
    if (journey.Currencies[i].Gained == 0) continue;
    // The index links the currency to its place in each sample's Held, so both have to keep the
    // same order.
    drawing.Add(
        {journey.Currencies[i].Name, true, {{"#308060", [i](auto& sample) { return double(sample.Held[i]); }}}});
  }
  return drawing.Finish();
}
