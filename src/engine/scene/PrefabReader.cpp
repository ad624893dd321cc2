/*
 * Builds a tree of nodes from a prefab's XML in two passes. The first makes nodes and components
 * and sets plain fields at once, but puts handle fields aside in _references, since they may name
 * an id further down. Read then resolves these, checks for handles left empty and calls
 * OnFieldsSet. A used prefab goes through the same ReadNode with a Place of its own, which has its
 * own ids and parameters and a link to its user that slots and error reports follow.
 */
#include "engine/scene/PrefabReader.h"

#include <algorithm>
#include "engine/core/ContentName.h"
#include "engine/core/Log.h"

namespace {
std::string Where(const PrefabFile& file, pugi::xml_node element) {
  return file.Path + ":" + std::to_string(file.LineOf(element)) + ": <" + element.name() + ">";
}

/// Puts the values of parameters in place of "$name".
std::string Fill(std::string text, const std::map<std::string, std::string, std::less<>>& parameters,
                 const std::string& where) {
  // The search goes on behind each value put in, so a "$" inside a value isn't filled again. With
  // text as "OK", "$text!" becomes "OK!", since the name ends at the first character that is no
  // letter or digit.
  for (size_t at = text.find('$'); at != std::string::npos; at = text.find('$', at)) {
    size_t end = at + 1;
    while (end < text.size() && std::isalnum(static_cast<unsigned char>(text[end]))) ++end;
    std::string name = text.substr(at + 1, end - at - 1);
    auto value = parameters.find(name);
    if (value == parameters.end()) {
      // A "$" without a letter after it, as in "$5", is plain text and stays without a report.
      if (std::isalpha(static_cast<unsigned char>(name[0])))
        LogError(where + " asks for $" + name + ", which <Defaults> doesn't name");
      // Without this step the search would find the same sign forever.
      ++at;
      continue;
    }
    text.replace(at, end - at, value->second);
    at += value->second.size();
  }
  return text;
}

std::vector<std::string> Split(const std::string& text, std::string_view separators) {
  std::vector<std::string> parts;
  // Runs of separators count as one and give no empty parts: " #a  #b" yields "#a" and "#b".
  for (size_t at = text.find_first_not_of(separators); at != std::string::npos;) {
    size_t end = std::min(text.find_first_of(separators, at), text.size());
    parts.push_back(text.substr(at, end - at));
    at = text.find_first_not_of(separators, end);
  }
  return parts;
}

bool HoldsHandles(const FieldType& type) {
  return type.GetKind() == FieldType::Kind::Handle ||
         (type.GetKind() == FieldType::Kind::List && HoldsHandles(static_cast<const ListType&>(type).Item));
}

/// A new record in the field, or at the end of its list; null where it holds none.
Object* MakeRecord(FieldPlace field) {
  if (field.Type->GetKind() == FieldType::Kind::List) {
    auto& list = static_cast<const ListType&>(*field.Type);
    if (list.Item.GetKind() != FieldType::Kind::Record) return nullptr;
    // Only a missing list is made; an existing one is added to, so repeated elements of one name
    // become successive items.
    if (list.IsNull(field.Value)) list.Renew(field.Value);
    field = {list.Add(field.Value), &list.Item};
  }
  bool isRecord = field.Type->GetKind() == FieldType::Kind::Record;
  return isRecord ? static_cast<const RecordType*>(field.Type)->Renew(field.Value) : nullptr;
}

void ReportAttribute(const std::string& where, std::string_view name, const std::string& text) {
  LogError(where + " has no " + std::string(name) + " that could be \"" + text + "\"");
}
}  // namespace

Ref<Node> PrefabReader::Read(const std::string& path) {
  // The ids are shared because references and parts look them up at the end, when the Places of
  // used prefabs are gone.
  Place place{.file = PrefabFiles::Read(path), .ids = std::make_shared<Ids>()};
  if (!place.file) return nullptr;
  place.parameters = place.file->Defaults;
  Ref<Node> root = ReadNode(place.file->Xml.document_element(), place);
  if (!root) return nullptr;
  ReadParts(place, *root);
  // Targets are looked up only now that the ids are complete. The list also has the parts of a
  // used prefab that stands as the root element.
  for (auto& part : _parts[root.get()]) {
    if (!FindTarget(part.target, *part.ids)) LogError(part.where + " " + part.name + ": there is no " + part.target);
  }
  for (auto& reference : _references) Resolve(reference);
  // Must follow the resolving, or required handles would be reported before they had a chance to
  // be set.
  CheckHandles();
  // Last, so that a component finds both its plain fields and its handles in place.
  for (auto& [component, where] : _components) component->OnFieldsSet();
  return root;
}

/// Null, with a report, where the element is neither a node nor a component that makes one.
Ref<Node> PrefabReader::ReadNode(pugi::xml_node element, const Place& place) {
  std::string_view kind = element.name();
  auto component = TypeRegistry::Shared().Create<Component>(kind);
  if (kind != "Node" && !component) {
    const std::string where = Where(*place.file, element);
    std::string name =
        kind == "Use" ? Fill(element.attribute("prefab").value(), place.parameters, where) : std::string(kind);
    auto paths = PrefabFiles::FindByName(name);
    // A window's class has the name of its prefab.
    if (kind != "Use") std::erase(paths, place.file->Path.substr(0, place.file->Path.rfind('.')));
    if (paths.size() == 1) return ReadUsed(element, place, paths[0]);
    // A single path has returned above, so a list that isn't empty has at least two entries here.
    LogError(where + (!paths.empty()
                          ? " may mean " + paths[0] + " or " + paths[1] + ": write <Use prefab=\"Folder/Name\"/>"
                      : kind == "Use" ? " names no prefab: \"" + name + "\""
                                      : " is neither a registered class nor a prefab"));
    return nullptr;
  }
  Ref<Node> node = Node::Make(std::string(kind));
  if (component) {
    node->Attach(component);
    _components.emplace_back(component.get(), Where(*place.file, element));
  }
  // Attributes come before the children: behaviours that ReadChildren attaches aren't among the
  // node's components yet and can't take them.
  SetAttributes(element, place, *node, component.get(), nullptr);
  ReadChildren(element, place, *node);
  return node;
}

Ref<Node> PrefabReader::ReadUsed(pugi::xml_node element, const Place& place, const std::string& path) {
  Place inner{.file = PrefabFiles::Read(path), .ids = std::make_shared<Ids>(), .user = &place, .use = element};
  if (!inner.file) return nullptr;
  const std::string where = Where(*place.file, element);
  // The cache gives one object per file, so comparing pointers finds a cycle: where A uses B and B
  // uses A, the chain from B leads back to A. Elements handed to a slot are read in their user's
  // place, so a B inside the slot of another B is no cycle.
  for (const Place* user = &place; user; user = user->user) {
    if (user->file != inner.file) continue;
    LogError(where + " uses itself");
    return nullptr;
  }
  inner.parameters = inner.file->Defaults;
  for (auto attribute : element.attributes()) {
    auto parameter = inner.parameters.find(attribute.name());
    // Only names that the used prefab's Defaults list are taken. The value is filled with the
    // user's own parameters first, so "$text" can be passed on inwards.
    if (parameter != inner.parameters.end()) parameter->second = Fill(attribute.value(), place.parameters, where);
  }
  Ref<Node> node = ReadNode(inner.file->Xml.document_element(), inner);
  if (!node) return nullptr;
  ReadParts(inner, *node);
  // The used tree is complete here, so what is no parameter can reach any component of its root.
  // It is read in the user's place: an id given here joins the user's ids, not those of the used
  // prefab.
  SetAttributes(element, place, *node, nullptr, &inner.file->Defaults);
  const bool hasSlot = inner.file->Text.find("<Slot") != std::string::npos;
  const bool isForNodes = inner.file->Text.find("<Slot nodesOnly") != std::string::npos;
  for (auto child : element.children()) {
    // Without a slot all the user's elements go below the root. With a slot for nodes only, the
    // behaviours are left over for here; a plain slot has already taken everything.
    if (child.type() == pugi::node_element && (!hasSlot || (isForNodes && IsBehaviour(child))))
      ReadChild(child, place, *node);
  }
  return node;
}

bool PrefabReader::IsBehaviour(pugi::xml_node element) {
  // The component is made only to be asked. A name that is no component class, such as a prefab's,
  // gives false and so counts as a node.
  auto component = TypeRegistry::Shared().Create<Component>(element.name());
  return component && !component->MakesNode();
}

void PrefabReader::ReadChildren(pugi::xml_node element, const Place& place, Node& node) {
  for (auto child : element.children()) {
    if (child.type() == pugi::node_element) ReadChild(child, place, node);
  }
}

void PrefabReader::ReadChild(pugi::xml_node element, const Place& place, Node& node) {
  std::string_view kind = element.name();
  // FindParameters and ReadParts deal with these; here they would be looked up as prefabs.
  if (kind == "Defaults" || kind == "Parts") return;
  if (kind == "Slot") {
    // In a prefab that is read by itself, use is empty and has no children, so the missing user is
    // never touched. The elements are read in the user's place, so their ids, parameters and line
    // numbers are the user's.
    for (auto child : place.use.children()) {
      if (child.type() == pugi::node_element && !(element.attribute("nodesOnly") && IsBehaviour(child)))
        ReadChild(child, *place.user, node);
    }
    return;
  }
  auto component = TypeRegistry::Shared().Create<Component>(kind);
  if (component && !component->MakesNode()) {
    node.Attach(component);
    _components.emplace_back(component.get(), Where(*place.file, element));
    SetAttributes(element, place, node, component.get(), nullptr);
    return ReadRecords(element, place, *component);
  }
  // An element that gives null has been reported already; it is left out and its siblings are
  // still read.
  if (Ref<Node> child = ReadNode(element, place)) child->SetParent(&node, false);
}

/// Those of a piece come before those of the piece that is its root.
void PrefabReader::ReadParts(const Place& place, const Node& root) {
  auto element = place.file->Xml.document_element().child("Parts");
  std::vector<Part> own;
  for (auto attribute : element.attributes()) {
    own.push_back({attribute.name(), attribute.value(), Where(*place.file, element), place.ids});
  }
  auto& parts = _parts[&root];
  // A used prefab at the root has stored its parts under the same node before, so inserting in
  // front lets the outer names win: FindTarget takes the first match and Bind tries in this order.
  parts.insert(parts.begin(), own.begin(), own.end());
}

/// The elements inside one that is no node: each is a record in the field of its name.
void PrefabReader::ReadRecords(pugi::xml_node element, const Place& place, Object& owner) {
  for (auto inner : element.children()) {
    if (inner.type() != pugi::node_element) continue;
    std::string where = Where(*place.file, inner);
    auto fields = FieldsNamed(owner, inner.name());
    Ref<Object> record(fields.empty() ? nullptr : MakeRecord(fields.back()));
    if (!record) {
      LogError(where + " stands inside <" + element.name() + ">, which is no node");
      continue;
    }
    // Kept so that CheckHandles can visit the record as well.
    _records.emplace_back(record, where);
    for (auto attribute : inner.attributes()) {
      std::string text = Fill(attribute.value(), place.parameters, where);
      // A record has no node to fall back on, so what none of its fields takes is reported at
      // once.
      if (!SetField(*record, attribute.name(), text, place, where)) ReportAttribute(where, attribute.name(), text);
    }
  }
}

/// `taken` holds the attributes that were parameters of a used prefab.
void PrefabReader::SetAttributes(pugi::xml_node element, const Place& place, Node& node, Component* component,
                                 const Parameters* taken) {
  std::string where = Where(*place.file, element);
  // The root element of a prefab stands for its node, whatever it names.
  bool isNode = !component || component->MakesNode() || element == place.file->Xml.document_element();
  // Leaves out what ReadUsed has spent already: the parameters, and the prefab name of a Use
  // element.
  auto isOwn = [&](std::string_view name) {
    return !taken || !(taken->contains(name) || (name == "prefab" && element.name() == std::string_view("Use")));
  };
  // Null for a behaviour inside a node, so that "position" on it is reported where it has no such
  // field, rather than moving the node.
  Node* target = isNode ? &node : nullptr;

  // The style comes first, so that what the element says itself wins.
  std::string styleName = isOwn("style") ? Fill(element.attribute("style").value(), place.parameters, where) : "";
  if (auto styles = styleName.empty() ? nullptr : PrefabFiles::Read("Styles")) {
    auto style = styles->Xml.document_element().child(styleName.c_str());
    if (!style) ReportAttribute(where, "style", styleName);
    // A style's values are used as written, without filling in parameters, and errors in them name
    // the element that asked for the style.
    for (auto attribute : style.attributes())
      SetAttribute(attribute.name(), attribute.value(), place, target, component, where);
  }
  for (auto attribute : element.attributes()) {
    std::string_view name = attribute.name();
    if (name == "style" || !isOwn(name)) continue;
    std::string text = Fill(attribute.value(), place.parameters, where);
    // A parameter without a value leaves the field as it is.
    if (text.empty() && attribute.value()[0] == '$') continue;
    SetAttribute(name, text, place, target, component, OriginOf(attribute.value(), place).value_or(where));
  }
}

/// The element that gave a parameter its value, through however many pieces: a slip is to be mended there.
std::optional<std::string> PrefabReader::OriginOf(std::string_view value, const Place& place) {
  if (!value.starts_with('$') || !place.user) return {};
  // Follows a value that is a parameter and nothing else. If C has size="$s", B uses it as <C
  // s="$t"/> and A writes <B t="5"/>, the search goes from C through B and ends at A's element. A
  // value that comes from Defaults ends it sooner.
  auto given = place.use.attribute(std::string(value.substr(1)).c_str());
  if (!given) return {};
  return OriginOf(given.value(), *place.user).value_or(Where(*place.user->file, place.use));
}

/// Without a node only the component is asked.
void PrefabReader::SetAttribute(std::string_view name, const std::string& text, const Place& place, Node* node,
                                Component* component, const std::string& where) {
  bool set = component && SetField(*component, name, text, place, where);
  // SetField also fails where the text doesn't fit the field's type, so the next component gets
  // its turn; the first that accepts ends the search.
  for (size_t i = 0; !set && node && i < node->Components().size(); ++i) {
    set = SetField(*node->Components()[i], name, text, place, where);
  }
  set = set || (node && SetNodeAttribute(*node, name, text, place, where));
  if (!set) ReportAttribute(where, name, text);
}

bool PrefabReader::SetField(Object& owner, std::string_view name, const std::string& text, const Place& place,
                            const std::string& where) {
  auto fields = FieldsNamed(owner, name);
  for (auto [value, type] : fields) {
    if (HoldsHandles(*type)) {
      // Counts as set although nothing has been looked up; a wrong name is reported later by
      // Resolve.
      _references.push_back({text, where + " " + std::string(name), place.ids, value, type});
    } else if (!SetFromText(value, *type, text)) {
      return false;
    }
  }
  return !fields.empty();
}

bool PrefabReader::SetNodeAttribute(Node& node, std::string_view name, const std::string& text, const Place& place,
                                    const std::string& where) {
  if (name == "id") {
    // The first node keeps the id for references; the second is still named after it.
    if (!place.ids->emplace(text, &node).second) LogError(where + " takes the id \"" + text + "\" a second time");
    node.SetName(text);
    return true;
  }
  // An unknown name gives false before the node is touched, and the caller reports it.
  if (name == "layer") return KnownNames::Has(NameKind::Layer, text) && (node.SetLayer(text), true);
  if (name == "tag") return KnownNames::Has(NameKind::Tag, text) && (node.SetTag(text), true);
  if (name == "active") {
    bool active = true;
    if (!SetFromText(&active, TypeOf<bool>(), text)) return false;
    node.SetActive(active);
    return true;
  }
  Vec3 vector;
  // One parse serves the three names below. A name that is none of them ends in false whatever its
  // text.
  if (!SetFromText(&vector, TypeOf<Vec3>(), text)) return false;
  if (name == "position") return node.SetLocalPosition(vector), true;
  if (name == "rotation") return node.SetLocalAngles(vector), true;
  if (name == "scale") return node.SetLocalScale(vector), true;
  return false;
}

void PrefabReader::Resolve(const Reference& reference) {
  std::vector<std::string> names = Split(reference.text, " ");
  auto* list =
      reference.type->GetKind() == FieldType::Kind::List ? static_cast<const ListType*>(reference.type) : nullptr;
  if (list) list->Renew(reference.value);
  // For a list of lists, "#a #b|#c" gives two items, one with a and b and one with c. Without a
  // bar, "#a #b" gives two items of one each.
  if (list && list->Item.GetKind() == FieldType::Kind::List) {
    // As in other lists: where an item holds blanks itself, bars stand between the items.
    for (auto& text : reference.text.contains('|') ? Split(reference.text, "|") : names) {
      Reference inner = reference;
      inner.text = text;
      inner.value = list->Add(reference.value);
      inner.type = &list->Item;
      Resolve(inner);
    }
    return;
  }
  for (auto& name : names) {
    auto& type = static_cast<const HandleType&>(list ? list->Item : *reference.type);
    // An item is added before its name is looked up, so a name that fails still takes its place
    // and later ones keep their index.
    void* value = list ? list->Add(reference.value) : reference.value;
    if (Bind(FindTarget(name, *reference.ids).get(), type, value)) continue;
    LogError(reference.where + ": " + name +
             (name.contains('/') ? " reaches into a piece: bind the piece, or one of its <Parts> as #piece.part"
                                 : " is no " + std::string(type.TargetName()) + " of this prefab"));
  }
}

/// "#id", or "#id.part" of a piece.
Handle<Node> PrefabReader::FindTarget(std::string_view name, const Ids& ids) const {
  if (!name.starts_with('#')) return nullptr;
  // In "#up.label" the id is "up" and the part "label"; without a dot, all after the sign is the
  // id.
  size_t dot = std::min(name.find('.'), name.size());
  auto id = ids.find(name.substr(1, dot - 1));
  if (id == ids.end() || dot == name.size()) return id == ids.end() ? nullptr : id->second;
  auto parts = _parts.find(id->second.get());
  if (parts == _parts.end()) return nullptr;
  auto part = std::ranges::find(parts->second, name.substr(dot + 1), &Part::name);
  // A part that names itself, such as label="#up.label" in a prefab whose root is up, would recur
  // without end.
  if (part == parts->second.end() || (part->ids.get() == &ids && part->target == name)) return nullptr;
  // The target is an id of the prefab that declared the part, so the search goes on in that
  // prefab's ids; the same id may be another node in the user's.
  return FindTarget(part->target, *part->ids);
}

/// To the node or one of its components; of a piece that has none that fits, to the first of its parts that does.
bool PrefabReader::Bind(Node* node, const HandleType& type, void* value) const {
  if (!node) return false;
  // The node itself goes first, then its components in order, and the parts only where none of
  // these fits.
  if (type.Set(value, node)) return true;
  for (auto& component : node->Components()) {
    if (type.Set(value, component.get())) return true;
  }
  auto parts = _parts.find(node);
  return parts != _parts.end() && std::ranges::any_of(parts->second, [&](const Part& part) {
           Node* target = FindTarget(part.target, *part.ids).get();
           // A part that leads back to this node would bring Bind here again without end.
           return target != node && Bind(target, type, value);
         });
}

/// A handle that code will use without a test must lead somewhere.
void PrefabReader::CheckHandles() {
  struct Check : FieldVisitor {
    std::string where;
    void Visit(const char* name, void* value, const FieldType& type) override {
      // Only fields that are handles themselves are tested; lists pass without a look at their
      // items.
      if (type.GetKind() != FieldType::Kind::Handle) return;
      auto& handle = static_cast<const HandleType&>(type);
      if (!handle.IsOptional() && !handle.Get(value)) LogError(where + " leaves " + name + " unset");
    }
  } check;
  for (auto& [component, where] : _components) {
    check.where = where;
    component->VisitFields(check);
  }
  for (auto& [record, where] : _records) {
    // Records are visited apart from their components, so a report names the record's own element
    // and line.
    check.where = where;
    record->VisitFields(check);
  }
}
