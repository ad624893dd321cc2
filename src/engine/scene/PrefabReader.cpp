#include "engine/scene/PrefabReader.h"

#include "engine/core/Log.h"

namespace {
std::string Where(const PrefabFile& file, pugi::xml_node element) {
  return file.Path + ":" + std::to_string(file.LineOf(element)) + ": <" + element.name() + ">";
}

/// Puts the values of parameters in place of "$name".
std::string Fill(std::string text, const std::map<std::string, std::string, std::less<>>& parameters) {
  for (size_t at = text.find('$'); at != std::string::npos; at = text.find('$', at)) {
    size_t end = at + 1;
    while (end < text.size() && std::isalnum(static_cast<unsigned char>(text[end]))) ++end;
    auto value = parameters.find(std::string_view(text).substr(at + 1, end - at - 1));
    if (value == parameters.end()) {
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
  Place place{.file = PrefabFiles::Read(path), .ids = std::make_shared<Ids>()};
  if (!place.file) return nullptr;
  place.parameters = place.file->Defaults;
  Ref<Node> root = ReadNode(place.file->Xml.document_element(), place);
  if (!root) return nullptr;
  for (auto& reference : _references) Resolve(reference);
  CheckHandles();
  for (auto& [component, where] : _components) component->OnFieldsSet();
  return root;
}

/// Null, with a report, where the element is neither a node nor a component that makes one.
Ref<Node> PrefabReader::ReadNode(pugi::xml_node element, const Place& place) {
  std::string_view kind = element.name();
  auto component = TypeRegistry::Shared().Create<Component>(kind);
  if (kind != "Node" && !component) {
    std::string name = kind == "Use" ? Fill(element.attribute("prefab").value(), place.parameters) : std::string(kind);
    std::string path = PrefabFiles::FindByName(name);
    if (!path.empty()) return ReadUsed(element, place, path);
    LogError(Where(*place.file, element) +
             (kind == "Use" ? " names no prefab: \"" + name + "\"" : " is neither a component nor a prefab"));
    return nullptr;
  }
  Ref<Node> node = Node::Make(std::string(kind));
  if (component) {
    node->Attach(component);
    _components.emplace_back(component.get(), Where(*place.file, element));
  }
  SetAttributes(element, place, *node, component.get(), nullptr);
  ReadChildren(element, place, *node);
  return node;
}

Ref<Node> PrefabReader::ReadUsed(pugi::xml_node element, const Place& place, const std::string& path) {
  Place inner{.file = PrefabFiles::Read(path), .ids = std::make_shared<Ids>(), .user = &place, .use = element};
  if (!inner.file) return nullptr;
  if (_depth > 30) {
    LogError(Where(*place.file, element) + " uses itself");
    return nullptr;
  }
  inner.parameters = inner.file->Defaults;
  for (auto attribute : element.attributes()) {
    auto parameter = inner.parameters.find(attribute.name());
    if (parameter != inner.parameters.end()) parameter->second = Fill(attribute.value(), place.parameters);
  }
  ++_depth;
  Ref<Node> node = ReadNode(inner.file->Xml.document_element(), inner);
  --_depth;
  if (!node) return nullptr;
  SetAttributes(element, place, *node, nullptr, &inner.file->Defaults);
  if (inner.file->Text.find("<Slot") == std::string::npos) ReadChildren(element, place, *node);
  return node;
}

void PrefabReader::ReadChildren(pugi::xml_node element, const Place& place, Node& node) {
  for (auto child : element.children()) {
    if (child.type() == pugi::node_element) ReadChild(child, place, node);
  }
}

void PrefabReader::ReadChild(pugi::xml_node element, const Place& place, Node& node) {
  std::string_view kind = element.name();
  if (kind == "Defaults") return;
  if (kind == "Slot") {
    if (place.user) ReadChildren(place.use, *place.user, node);
    return;
  }
  auto component = TypeRegistry::Shared().Create<Component>(kind);
  if (component && !component->MakesNode()) {
    node.Attach(component);
    _components.emplace_back(component.get(), Where(*place.file, element));
    SetAttributes(element, place, node, component.get(), nullptr);
    return ReadRecords(element, place, *component);
  }
  if (Ref<Node> child = ReadNode(element, place)) child->SetParent(&node, false);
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
    _records.emplace_back(record, where);
    for (auto attribute : inner.attributes()) {
      std::string text = Fill(attribute.value(), place.parameters);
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
  for (auto attribute : element.attributes()) {
    std::string_view name = attribute.name();
    if (taken && (taken->contains(name) || (name == "prefab" && element.name() == std::string_view("Use")))) continue;
    std::string text = Fill(attribute.value(), place.parameters);
    // A parameter without a value leaves the field as it is.
    if (text.empty() && attribute.value()[0] == '$') continue;

    bool set = component && SetField(*component, name, text, place, where);
    for (size_t i = 0; !set && isNode && i < node.Components().size(); ++i) {
      set = SetField(*node.Components()[i], name, text, place, where);
    }
    set = set || (isNode && SetNodeAttribute(node, name, text, place));
    if (!set) ReportAttribute(where, name, text);
  }
}

bool PrefabReader::SetField(Object& owner, std::string_view name, const std::string& text, const Place& place,
                            const std::string& where) {
  auto fields = FieldsNamed(owner, name);
  for (auto [value, type] : fields) {
    if (HoldsHandles(*type)) {
      _references.push_back({text, where + " " + std::string(name), place.ids, value, type});
    } else if (!SetFromText(value, *type, text)) {
      return false;
    }
  }
  return !fields.empty();
}

bool PrefabReader::SetNodeAttribute(Node& node, std::string_view name, const std::string& text, const Place& place) {
  if (name == "id") {
    node.SetName(text);
    place.ids->emplace(text, &node);
    return true;
  }
  if (name == "layer") return node.SetLayer(text), true;
  if (name == "tag") return node.SetTag(text), true;
  if (name == "active") {
    bool active = true;
    if (!SetFromText(&active, TypeOf<bool>(), text)) return false;
    node.SetActive(active);
    return true;
  }
  Vec3 vector;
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
    void* value = list ? list->Add(reference.value) : reference.value;

    size_t slash = std::min(name.find('/'), name.size());
    auto id =
        name.starts_with('#') ? reference.ids->find(std::string_view(name).substr(1, slash - 1)) : reference.ids->end();
    Handle<Node> node = id == reference.ids->end() ? nullptr : id->second;
    if (node && slash < name.size()) node = node->Child(name.substr(slash + 1));
    bool set = node && type.Set(value, node.get());
    for (size_t i = 0; node && !set && i < node->Components().size(); ++i) {
      set = type.Set(value, node->Components()[i].get());
    }
    if (!set) LogError(reference.where + ": " + name + " is no " + std::string(type.TargetName()) + " of this prefab");
  }
}

/// A handle that code will use without a test must lead somewhere.
void PrefabReader::CheckHandles() {
  struct Check : FieldVisitor {
    std::string where;
    void Visit(const char* name, void* value, const FieldType& type) override {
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
    check.where = where;
    record->VisitFields(check);
  }
}
