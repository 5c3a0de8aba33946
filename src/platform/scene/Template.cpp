#include "platform/scene/Template.h"

#include <algorithm>
#include <pugixml.hpp>
#include <sstream>
#include <stdexcept>

namespace platform {

namespace {
class Loader {
public:
    Loader(Templates& templates, const std::string& name, const std::string& text)
        : _templates(templates), _name(name), _text(text) {}

    std::unique_ptr<Object> Load() {
        pugi::xml_document document;
        const auto result = document.load_buffer(_text.data(), _text.size());
        if (!result) Fail(result.offset, result.description());
        auto holder = std::make_unique<Object>("", nullptr);
        for (auto node : document.children()) Child(*holder, node);
        _top = holder.get();
        for (const Link& link : _links) Resolve(link);
        for (const auto& [component, at] : _components) FillSlots(*component, at);
        return holder;
    }

private:
    struct Link {
        Component* component;
        const Description::Field* field;
        std::string text;
        std::ptrdiff_t at;
    };

    [[noreturn]] void Fail(std::ptrdiff_t at, const std::string& what) const {
        throw std::runtime_error(
            _name + ".xml:" + std::to_string(1 + std::count(_text.begin(), _text.begin() + at, '\n')) + ": " + what);
    }
    void Child(Object& parent, pugi::xml_node node) {
        const std::string_view tag = node.name();
        if (tag == "object") return Fill(parent.AddChild(node.attribute("name").value()), node);
        if (tag == "use") {
            const Object& used = *_templates.Get(node.attribute("template").value()).Children().at(0);
            Object& made = used.CloneInto(parent);
            if (auto name = node.attribute("name")) made.name = name.value();
            return Fill(made, node);
        }
        if (tag == "at") {
            Object* target = parent.Find(node.attribute("path").value());
            if (!target)
                Fail(node.offset_debug(),
                     "no object \"" + std::string(node.attribute("path").value()) + "\" below \"" + parent.name + "\"");
            return Fill(*target, node);
        }
        const ComponentType* type = ComponentType::Find(tag);
        if (!type) Fail(node.offset_debug(), "unknown component \"" + std::string(tag) + "\"");
        Component* component = nullptr;  // In a used template the component is there already.
        for (const auto& c : parent.Components())
            if (c->Type() == type) component = c.get();
        if (!component) component = &parent.Add(*type);
        _components.emplace_back(component, node.offset_debug());
        for (auto a : node.attributes())
            if (std::string_view(a.name()) == "enabled")
                component->SetEnabled(a.as_bool());
            else
                Set(reinterpret_cast<char*>(component), type->Described(), component, a.name(), a.value(), node);
        for (auto list : node.children()) {
            const auto* field = type->Described().Find(list.name());
            if (!field || !field->type->append)
                Fail(list.offset_debug(), std::string(tag) + " has no list \"" + list.name() + "\"");
            for (auto item : list.children()) {
                void* element = field->type->append(reinterpret_cast<char*>(component) + field->offset);
                if (!field->type->element->record)
                    Fail(item.offset_debug(), std::string(list.name()) + " holds no records");
                for (auto a : item.attributes())
                    Set(static_cast<char*>(element), field->type->element->record(), nullptr, a.name(), a.value(),
                        item);
            }
        }
    }
    void Fill(Object& object, pugi::xml_node node) {
        for (auto a : node.attributes()) {
            const std::string_view name = a.name();
            if (name == "name" || name == "template" || name == "path") continue;
            if (name == "tag")
                object.tag = a.value();
            else if (name == "active")
                object.SetActive(a.as_bool());
            else if (!RectTransform::HasAttribute(name))
                Fail(node.offset_debug(), "an object has no \"" + std::string(name) + "\"");
            else if (!object.transform.ReadAttribute(name, a.value()))
                Fail(node.offset_debug(), std::string(name) + ": \"" + a.value() + "\" does not fit");
        }
        for (auto child : node.children()) Child(object, child);
    }
    void Set(char* record, const Description& d, Component* component, const char* name, const char* value,
             pugi::xml_node node) {
        const auto* field = d.Find(name);
        if (!field) Fail(node.offset_debug(), std::string(node.name()) + " has no \"" + name + "\"");
        if (component &&
            (field->type->point || field->type->arguments || (field->type->element && field->type->element->point)))
            _links.push_back({component, field, value, node.offset_debug()});
        else if (!field->type->read || !field->type->read(record + field->offset, value))
            Fail(node.offset_debug(), std::string(node.name()) + "." + name + ": \"" + value + "\" does not fit");
    }
    void Resolve(const Link& link) {
        char* value = reinterpret_cast<char*>(link.component) + link.field->offset;
        std::istringstream parts(link.text);
        for (std::string part; std::getline(parts, part, ';');) {
            part.erase(0, part.find_first_not_of(' '));
            const auto dot = link.field->type->arguments ? part.find('.') : part.npos;
            Object* target = FindAnywhere(*_top, part.substr(0, dot));
            if (!target) Fail(link.at, std::string(link.field->name) + ": no object \"" + part.substr(0, dot) + "\"");
            if (link.field->type->arguments)
                Bind(link, value, *target, part.substr(dot + 1));
            else {
                const ValueType* type = link.field->type;
                void* slot = type->append ? type->append(value) : value;
                const ValueType* slotType = type->append ? type->element : type;
                if (!Point(*slotType, slot, *target))
                    Fail(link.at, std::string(link.field->name) + ": \"" + part + "\" has no component that fits");
            }
        }
    }
    // A slot may hold a component, the rectangle or the object itself.
    static bool Point(const ValueType& type, void* slot, Object& target) {
        for (const auto& c : target.Components())
            if (type.point(slot, c.get())) return true;
        return type.point(slot, &target.transform) || type.point(slot, &target);
    }
    // A slot that the file does not mention takes the object of its own name: `_rightButton` finds "rightButton".
    void FillSlots(Component& component, std::ptrdiff_t at) {
        for (const auto& field : component.Type()->Described().fields) {
            void* slot = reinterpret_cast<char*>(&component) + field.offset;
            if (!field.type->point || field.type->isSet(slot)) continue;
            const auto name = field.name.substr(field.name.starts_with('_'));
            if (Object* named = FindAnywhere(*_top, name)) Point(*field.type, slot, *named);
            if (!field.optional && !field.type->isSet(slot))
                Fail(at, std::string(component.Type()->name) + "." + std::string(field.name) +
                             ": name an object, or name one \"" + std::string(name) + "\"");
        }
    }
    void Bind(const Link& link, void* event, Object& target, std::string method) {
        const auto open = method.find('(');
        std::string constant;
        if (open != method.npos) {
            constant = method.substr(open + 1, method.rfind(')') - open - 1);
            method.resize(open);
        }
        for (const auto& c : target.Components()) {
            const auto& handlers = c->Type()->Described().handlers;
            const auto handler = handlers.find(method);
            if (handler == handlers.end()) continue;
            const Handler& h = handler->second;
            EventCore::Call call = h.call;
            if (open != std::string::npos && (!h.fix || !h.fix(h.call, constant, call)))
                Fail(link.at, std::string(link.field->name) + ": " + target.name + "." + method + " takes no \"" +
                                  constant + "\"");
            if (open == std::string::npos && *h.arguments != *link.field->type->arguments &&
                *h.arguments != typeid(void()))
                Fail(link.at, std::string(link.field->name) + ": " + target.name + "." + method +
                                  " takes other arguments than the event gives");
            reinterpret_cast<EventCore*>(event)->Bind(c.get(), std::move(call));
            return;
        }
        Fail(link.at, std::string(link.field->name) + ": \"" + target.name + "\" has no handler \"" + method + "\"");
    }
    static Object* FindAnywhere(Object& from, std::string_view path) {
        if (Object* found = from.Find(path)) return found;
        for (const auto& child : from.Children())
            if (Object* found = FindAnywhere(*child, path)) return found;
        return nullptr;
    }

    Templates& _templates;
    const std::string& _name;
    const std::string& _text;
    Object* _top = nullptr;
    std::vector<Link> _links;
    std::vector<std::pair<Component*, std::ptrdiff_t>> _components;
};
}  // namespace

const Object& Templates::Get(const std::string& name) {
    auto& loaded = _loaded[name];
    if (!loaded) loaded = Loader(*this, name, _read(name)).Load();
    return *loaded;
}

}  // namespace platform
