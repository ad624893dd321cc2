/*
 * Makes a checked query from request parameters, and picks and sorts the children of a node by it.
 * The parameters are parsed into an order, two optional bounds and at most one limit, which the
 * other methods rely on. A node is then walked in the order of its keys, or its fitting children
 * are gathered and sorted by value. `Contains` decides in both ways what lies within the bounds.
 * `Keeps` and `Exchange` compare one changed child with an earlier answer, so that the query
 * needn't run again. Results point into the node and are good only while it stays unchanged.
 */
#include "services/data/DataQuery.h"

#include <algorithm>
#include <compare>

#include "engine/data/DataError.h"
#include "engine/data/JsonValue.h"

namespace {
/// Nothing, false, true, numbers, texts, objects.
int RankOf(const DataNode::Value& value, bool hasChildren) {
  if (hasChildren) return 5;
  if (auto* flag = std::get_if<bool>(&value)) return *flag ? 2 : 1;
  // Whole and real numbers share rank 3, so they are compared with each other by value.
  return value.index() == 0 ? 0 : std::holds_alternative<std::string>(value) ? 4 : 3;
}

// Both values must be numbers, or both texts: with a text on one side only, `std::get` throws. A
// whole number and a real one meet as reals, so 2 comes before 2.5.
int Compare(const DataNode::Value& a, const DataNode::Value& b) {
  auto order = [](const auto& x, const auto& y) { return x < y ? -1 : int(x > y); };
  auto *integerA = std::get_if<int64_t>(&a), *integerB = std::get_if<int64_t>(&b);
  if (integerA && integerB) return order(*integerA, *integerB);  // 64 bits don't fit into a real number
  if (auto* text = std::get_if<std::string>(&a)) return order(*text, std::get<std::string>(b));
  auto real = [](const DataNode::Value& value) {
    auto* integer = std::get_if<int64_t>(&value);
    return integer ? double(*integer) : std::get<double>(value);
  };
  return order(real(a), real(b));
}

int Compare(const DataNode& a, const DataNode& b) {
  int rankA = RankOf(a.Plain(), a.HasChildren()), rankB = RankOf(b.Plain(), b.HasChildren());
  if (rankA != rankB) return rankA < rankB ? -1 : 1;
  // Nothing, false, true and objects equal their own kind; callers that sort then let the keys
  // decide.
  return rankA == 3 || rankA == 4 ? Compare(a.Plain(), b.Plain()) : 0;
}

JsonValue Read(std::string_view name, const std::string& text) {
  try {
    return JsonValue::Read(text);
  } catch (const DataError&) {
    throw DataError(std::string(name) + " must be JSON: texts stand in quotation marks");
  }
}

size_t LimitOf(const DataQuery::Parameters& parameters, std::string_view name) {
  auto found = parameters.find(name);
  if (found == parameters.end()) return 0;
  const JsonValue value = Read(name, found->second);
  auto* limit = value.As<int64_t>();
  if (!limit || *limit < 1) throw DataError(std::string(name) + " must be a whole number above 0");
  return size_t(*limit);
}
}  // namespace

DataQuery DataQuery::Of(const Parameters& parameters) {
  DataQuery query;
  // Names in a fixed order and values written anew make the text independent of how the JSON was
  // spaced: a `limitToLast` of " 5 " gives "limitToLast=5&". This also reads each known parameter
  // once, so bad JSON throws before anything is built from it.
  for (auto* name :
       {"orderBy", "startAt", "startAfter", "endAt", "endBefore", "equalTo", "limitToFirst", "limitToLast"}) {
    auto found = parameters.find(name);
    if (found != parameters.end()) query._text += std::string(name) + '=' + Read(name, found->second).Write() + '&';
  }
  // Without a known parameter `_order` stays unset, which makes the query a whole one.
  if (query._text.empty()) return query;

  auto orderBy = parameters.find("orderBy");
  if (orderBy == parameters.end()) throw DataError("orderBy must be defined when other query parameters are defined");
  std::string order = Read("orderBy", orderBy->second).ToString();
  auto child = DataPath::Check(order);
  // `Check` refuses "$", so these two words can't be mistaken for the path of a child.
  if (order == "$key") {
    query._order = Order::Key;
  } else if (order == "$value") {
    query._order = Order::Value;
  } else if (child && !child->IsRoot()) {
    query._order = Order::Child;
    query._child = *child;
  } else {
    throw DataError("orderBy must be a valid JSON encoded path");
  }

  auto bound = [&](const char* name, bool isIncluded, std::optional<Bound>& place) {
    auto found = parameters.find(name);
    if (found == parameters.end()) return;
    // A null becomes an empty node of rank 0. So `equalTo` null finds the children that lack the
    // value.
    DataNode value(Read(name, found->second));
    if (value.HasChildren()) throw DataError(std::string(name) + " must be a plain value");
    // `Contains` takes the bound of a key query as a text without asking, so anything else has to
    // be stopped here.
    if (query._order == Order::Key && value.ToText().empty()) throw DataError(std::string(name) + " must be a key");
    place = Bound{value.Plain(), isIncluded};
  };
  // The order matters, as a later call replaces the bound of an earlier one: `startAfter` wins
  // over `startAt`, and `equalTo` sets both ends over all others.
  bound("startAt", true, query._from);
  bound("startAfter", false, query._from);
  bound("endAt", true, query._to);
  bound("endBefore", false, query._to);
  bound("equalTo", true, query._from);
  bound("equalTo", true, query._to);
  query._first = LimitOf(parameters, "limitToFirst");
  query._last = LimitOf(parameters, "limitToLast");
  // From here on at most one of the two isn't 0; `std::max(_first, _last)` elsewhere gives the
  // limit because of this.
  if (query._first && query._last) throw DataError("limitToFirst and limitToLast exclude each other");
  return query;
}

bool DataQuery::IsForLast(std::string_view child) const {
  constexpr size_t few = 100;
  const bool isInOrder = _order == Order::Key || (_order == Order::Child && _child == DataPath(child));
  return isInOrder && !_from && !_to && _last > 0 && _last <= few;
}

bool DataQuery::Contains(std::string_view key, const DataNode& sorted) const {
  // Below 0 where the child lies before the bound, 0 where it is equal, above 0 where it lies
  // behind.
  auto compare = [&](const Bound& bound) {
    if (_order == Order::Key) {
      DataNode::KeyOrder before;
      auto& other = std::get<std::string>(bound.value);
      return before(key, other) ? -1 : int(before(other, key));
    }
    int rank = RankOf(sorted.Plain(), sorted.HasChildren()), other = RankOf(bound.value, false);
    if (rank != other) return rank < other ? -1 : 1;
    return rank == 3 || rank == 4 ? Compare(sorted.Plain(), bound.value) : 0;
  };
  // An open bound asks for one more: for a child of 5, `startAt` 5 compares 0 with 0 and keeps it,
  // `startAfter` 5 compares 0 with 1 and drops it.
  if (_from && compare(*_from) < (_from->isIncluded ? 0 : 1)) return false;
  return !_to || compare(*_to) <= (_to->isIncluded ? 0 : -1);
}

const DataNode& DataQuery::ValueOf(const DataNode& child) const {
  // Static, because callers keep references and pointers to it beyond this call.
  static const DataNode none;
  const DataNode* value = _order == Order::Child ? child.Find(_child) : &child;
  return value ? *value : none;
}

bool DataQuery::IsBefore(const Child& a, const Child& b) const {
  const int order = _order == Order::Key ? 0 : Compare(ValueOf(a.second), ValueOf(b.second));
  // Keys are unique within a node, so two different children never count as equal.
  return order != 0 ? order < 0 : DataNode::KeyOrder()(a.first, b.first);
}

// `answer` holds the keys of the earlier result in ascending order, and `node` is already changed.
// False means only that the query has to run again or `Exchange` be tried.
bool DataQuery::Keeps(const std::vector<std::string>& answer, const DataNode& node, const std::string& changed) const {
  auto& children = node.Children();
  const auto child = children.find(changed);
  const bool wasIn = std::ranges::count(answer, changed) > 0;
  const bool fits = child != children.end() && Contains(changed, ValueOf(child->second));
  // While the limit isn't reached, whatever fits is in the answer, so only the fit of this child
  // counts.
  if (const size_t limit = std::max(_first, _last); !fits || limit == 0 || answer.size() < limit) return wasIn == fits;
  // All others lie beyond the last one that the limit has let in.
  const auto edge = children.find(_last ? answer.front() : answer.back());
  // Where the edge itself has changed or gone, a child outside the answer may have to move up, and
  // finding it takes a full run.
  if (edge == children.end() || edge == child) return false;
  // With `limitToFirst` 2 and an answer of values 1 and 3, a child outside that changes from 9 to
  // 5 stays behind the 3: nothing changes. Had it changed to 2, it would belong in.
  return wasIn == (_last ? IsBefore(*edge, *child) : IsBefore(*child, *edge));
}

std::optional<std::string> DataQuery::Exchange(std::vector<std::string>& answer, const DataNode& node,
                                               const std::string& changed) const {
  auto& children = node.Children();
  const auto child = children.find(changed);
  const size_t limit = std::max(_first, _last);
  // Works only on a full answer that lacks the child; otherwise `answer` is left as it is.
  if (child == children.end() || limit == 0 || answer.size() != limit || std::ranges::count(answer, changed) > 0 ||
      !Contains(changed, ValueOf(child->second)))
    return {};
  auto isBefore = [&](const std::string& a, const std::string& b) {
    const auto childA = children.find(a), childB = children.find(b);
    return childA != children.end() && childB != children.end() && IsBefore(*childA, *childB);
  };
  // For a moment the answer is one too long. With `limitToLast` 2, values 5 and 7 and a new 6, the
  // sorted 5, 6, 7 lose the 5 at the front; with `limitToFirst` the back goes.
  answer.push_back(changed);
  std::ranges::sort(answer, isBefore);
  const auto leaving = _last ? answer.begin() : answer.end() - 1;
  std::string left = std::move(*leaving);
  answer.erase(leaving);
  // If the new child itself falls out, the answer is the same as before and there is nothing to
  // tell.
  return left != changed ? std::optional(std::move(left)) : std::nullopt;
}

DataQuery::Result DataQuery::Of(const DataNode& node) const {
  // Without an order there are no bounds and limits either, so `ByKey` gives all children.
  return !_order || _order == Order::Key ? ByKey(node.Children()) : ByValue(node.Children());
}

/// Children lie in this order: a short end of a long list costs no more than it holds.
DataQuery::Result DataQuery::ByKey(const DataNode::ChildMap& children) const {
  Result result;
  auto take = [&](auto begin, auto end, size_t limit) {
    // Children outside the bounds are passed over and don't count towards the limit; a limit of 0
    // walks to the end.
    for (; begin != end && (!limit || result.size() < limit); ++begin) {
      if (Contains(begin->first, begin->second)) result.emplace_back(begin->first, &begin->second);
    }
  };
  if (_last) {
    take(children.rbegin(), children.rend(), _last);
    std::ranges::reverse(result);
  } else {
    take(children.begin(), children.end(), _first);
  }
  return result;
}

DataQuery::Result DataQuery::ByValue(const DataNode::ChildMap& children) const {
  // Rows are gathered in the order of the keys, so comparing `place` settles ties without
  // comparing keys again.
  struct Row {
    const DataNode* sorted;
    DataNode::ChildMap::const_iterator child;
    size_t place;
  };
  std::vector<Row> rows;
  for (auto child = children.begin(); child != children.end(); ++child) {
    const DataNode& sorted = ValueOf(child->second);
    if (Contains(child->first, sorted)) rows.push_back({&sorted, child, rows.size()});
  }

  // The rows wanted are those from `begin` to `end` in sorted order: of 10 rows, `_last` 3 gives 7
  // to 10 and `_first` 3 gives 0 to 3.
  const size_t begin = _last && rows.size() > _last ? rows.size() - _last : 0;
  const size_t end = _first ? std::min(_first, rows.size()) : rows.size();
  auto isBefore = [](const Row& a, const Row& b) {
    const int order = Compare(*a.sorted, *b.sorted);
    return order != 0 ? order < 0 : a.place < b.place;
  };
  // Moves the smaller rows before `begin`, so that the sort below has to order only the last ones.
  // Without it, rows that belong in the answer could stay in front.
  if (begin > 0) std::ranges::nth_element(rows, rows.begin() + begin, isBefore);
  std::partial_sort(rows.begin() + begin, rows.begin() + end, rows.end(), isBefore);

  Result result;
  for (size_t i = begin; i < end; ++i) result.emplace_back(rows[i].child->first, &rows[i].child->second);
  return result;
}
