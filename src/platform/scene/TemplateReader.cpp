#include "platform/scene/TemplateReader.h"

#include "platform/scene/Layers.h"

#include <deque>

namespace platform {

namespace {
std::string Quoted(std::string_view text) { return "\"" + std::string(text) + "\""; }

// What a value of this type is may only be known once all objects are there.
bool IsLink(const ValueType& type) { return type.point || type.arguments || (type.element && type.element->point); }

// A slot may hold a component, the rectangle or the object itself.
bool Point(const ValueType& type, void* slot, Object& target) {
    for (const auto& c : target.Components())
        if (type.point(slot, c.get())) return true;
    return type.point(slot, &target.transform) || type.point(slot, &target);
}

Object* FindBelow(Object& top, std::string_view path) {
    std::deque<Object*> level = {&top};
    while (!level.empty()) {
        Object& object = *level.front();
        level.pop_front();
        if (Object* found = object.Find(path)) return found;
        for (const auto& child : object.Children()) level.push_back(child.get());
    }
    return nullptr;
}
Object* FindNearest(Object& from, std::string_view path) {
    for (Object* around = &from; around; around = around->Parent())
        if (Object* found = FindBelow(*around, path)) return found;
    return nullptr;
}

// What every object can do, beside its components.
const Handler* FindHandler(const Object& target, const std::string& name, Target*& who) {
    for (const auto& c : target.Components()) {
        const auto& handlers = c->Type()->Described().handlers;
        if (const auto handler = handlers.find(name); handler != handlers.end()) {
            who = c.get();
            return &handler->second;
        }
    }
    static const Handler setActive{CallOf<Object>(&Object::SetActive), &typeid(void(bool)), &FixArgument<bool>};
    who = const_cast<Object*>(&target);
    return name == "SetActive" ? &setActive : nullptr;
}
}  // namespace

TemplateReader::TemplateReader(Templates& templates, const std::string& name, std::string text)
    : _templates(templates), _file(name + ".xml", std::move(text)) {}

std::unique_ptr<Object> TemplateReader::Read() {
    auto holder = std::make_unique<Object>("", nullptr);
    ReadChild(*holder, _file.Root());
    if (holder->Children().size() != 1) _file.Fail(_file.Root(), "<object> or <use> expected");
    for (const Link& link : _links) Resolve(link);
    for (const Mention& mention : _components) FillSlots(mention);
    return holder;
}

void TemplateReader::ReadChild(Object& parent, pugi::xml_node node) {
    const std::string_view tag = node.name();
    if (tag == "object") return ReadObject(parent.AddChild(node.attribute("name").value()), node);
    if (tag == "use") return ReadUse(parent, node);
    if (tag != "at") return ReadComponent(parent, node);

    const std::string_view path = node.attribute("path").value();
    Object* target = parent.Find(path);
    if (!target) _file.Fail(node, "no object " + Quoted(path) + " below " + Quoted(parent.name));
    ReadObject(*target, node);
}
void TemplateReader::ReadUse(Object& parent, pugi::xml_node node) {
    const Object* used = nullptr;
    try {
        used = &_templates.Get(node.attribute("template").value());
    } catch (const Missing& missing) { _file.Fail(node, missing.what()); }
    Object& made = used->CloneInto(parent);
    if (const auto name = node.attribute("name")) made.name = name.value();
    ReadObject(made, node);
}
void TemplateReader::ReadObject(Object& object, pugi::xml_node node) {
    for (const auto attribute : node.attributes()) {
        const std::string_view name = attribute.name(), value = attribute.value();
        bool fits = true;
        if (name == "name" || name == "template" || name == "path") continue;
        if (name == "tag")
            object.tag = value;
        else if (name == "layer")
            fits = FindLayer(value, object.layer);
        else if (bool active = true; name == "active") {
            fits = base::FromText(value, active);
            object.SetActive(active);
        } else if (RectTransform::HasAttribute(name))
            fits = object.transform.ReadAttribute(name, value);
        else
            _file.Fail(node, "an object has no " + Quoted(name));
        if (!fits) _file.Fail(node, std::string(name) + ": " + Quoted(value) + " does not fit");
    }
    for (const auto child : node.children()) ReadChild(object, child);
}
void TemplateReader::ReadComponent(Object& object, pugi::xml_node node) {
    const ComponentType* type = ComponentType::Find(node.name());
    if (!type) _file.Fail(node, "unknown component " + Quoted(node.name()));
    Component* component = nullptr;  // In a used template the component is there already.
    for (const auto& c : object.Components())
        if (c->Type() == type) component = c.get();
    const bool isUsed = component != nullptr;
    if (!isUsed) component = &object.Add(*type);
    _components.push_back({component, node, isUsed});
    ReadFields(*component, component, type->Described(), node);
}

void TemplateReader::ReadFields(Component& component, void* record, const Description& description,
                                pugi::xml_node node) {
    const auto find = [&](std::string_view name, const char* what) -> const Description::Field& {
        if (const auto* field = description.Find(name)) return *field;
        _file.Fail(node, std::string(node.name()) + " has no " + what + Quoted(name));
    };
    for (const auto attribute : node.attributes()) {
        if (std::string_view(attribute.name()) == "enabled" && record == &component && !description.Find("enabled")) {
            component.SetEnabled(attribute.as_bool());
            continue;
        }
        const auto& field = find(attribute.name(), "");
        ReadField(component, static_cast<char*>(record) + field.offset, field, attribute.value(), node);
    }
    for (const auto list : node.children()) {
        const auto& field = find(list.name(), "list ");
        ReadList(component, static_cast<char*>(record) + field.offset, field, list);
    }
}
void TemplateReader::ReadField(Component& component, void* value, const Description::Field& field, const char* text,
                               pugi::xml_node node) {
    if (IsLink(*field.type)) return _links.push_back({&component, value, &field, text, node});
    bool fits = false;
    if (field.type->read) {
        fits = field.type->read(value, text);
    } else if (field.type->append && field.type->element->read) {
        fits = true;
        field.type->clear(value);
        for (const auto part : Split(text, ';'))
            if (!Trim(part).empty()) fits = field.type->element->read(field.type->append(value), Trim(part)) && fits;
    }
    if (!fits)
        _file.Fail(node,
                   std::string(node.name()) + "." + std::string(field.name) + ": " + Quoted(text) + " does not fit");
}
// Replaces what a used template had in the list.
void TemplateReader::ReadList(Component& component, void* list, const Description::Field& field, pugi::xml_node node) {
    if (!field.type->append || !field.type->element->record)
        _file.Fail(node, Quoted(field.name) + " is no list of records");
    field.type->clear(list);
    std::vector<void*> elements;
    for ([[maybe_unused]] const auto item : node.children()) field.type->append(list);
    // Only now do they stay where they are.
    field.type->walk(list, [&](std::string_view, const void* e) { elements.push_back(const_cast<void*>(e)); });
    auto element = elements.begin();
    for (const auto item : node.children()) ReadFields(component, *element++, field.type->element->record(), item);
}

void TemplateReader::Resolve(const Link& link) {
    const ValueType& type = *link.field->type;
    const auto fail = [&](const std::string& what) { _file.Fail(link.node, std::string(link.field->name) + what); };
    if (type.append) type.clear(link.value);
    for (auto part : Split(link.text, ';')) {
        part = Trim(part);
        if (part.empty()) continue;
        const auto dot = type.arguments ? part.find('.') : part.npos;
        const auto name = part.substr(0, dot);
        Object* target = FindNearest(link.component->GetObject(), name);
        if (!target) fail(": no object " + Quoted(name));
        if (type.arguments)
            Bind(link, *target, dot == part.npos ? "" : part.substr(dot + 1));
        else if (!Point(type.append ? *type.element : type, type.append ? type.append(link.value) : link.value,
                        *target))
            fail(": " + Quoted(name) + " has no component that fits");
    }
}
void TemplateReader::Bind(const Link& link, Object& target, std::string_view method) {
    const auto open = method.find('(');
    const std::string name(method.substr(0, open));
    const auto fail = [&](const std::string& what) {
        _file.Fail(link.node, std::string(link.field->name) + ": " + what);
    };

    Target* who = nullptr;
    const Handler* handler = FindHandler(target, name, who);
    if (!handler) fail(Quoted(target.name) + " has no handler " + Quoted(name));
    EventCore::Call call = handler->call;
    if (open != method.npos) {
        const auto constant = method.substr(open + 1, method.rfind(')') - open - 1);
        if (!handler->fix || !handler->fix(handler->call, constant, call))
            fail(target.name + "." + name + " takes no " + Quoted(constant));
    } else if (*handler->arguments != *link.field->type->arguments && *handler->arguments != typeid(void())) {
        fail(target.name + "." + name + " takes other arguments than the event gives");
    }
    static_cast<EventCore*>(link.value)->Bind(who, std::move(call));
}

void TemplateReader::FillSlots(const Mention& mention) {
    const auto& [component, node, isUsed] = mention;
    for (const auto& field : component->Type()->Described().fields) {
        void* slot = reinterpret_cast<char*>(component) + field.offset;
        if (!field.type->point || field.type->isSet(slot)) continue;
        const auto name = field.name.substr(field.name.starts_with('_'));
        // What a used template left empty must not take a part of its neighbour: a bar the handle of a slider.
        if (Object* named = (isUsed ? FindBelow : FindNearest)(component->GetObject(), name))
            Point(*field.type, slot, *named);
        if (!field.optional && !field.type->isSet(slot))
            _file.Fail(node, std::string(node.name()) + "." + std::string(field.name) +
                                 ": name an object, or name one " + Quoted(name));
    }
}

}  // namespace platform
