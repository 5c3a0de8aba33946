#pragma once

#include "base/Xml.h"
#include "platform/scene/Template.h"

#include <string>
#include <vector>

namespace platform {

// Builds the objects of one template file. References are resolved at the end, when all objects are there.
class TemplateReader {
public:
    TemplateReader(Templates& templates, const std::string& name, std::string text);
    std::unique_ptr<Object> Read();

    // "no template": told apart from mistakes within a template that is there.
    struct Missing : std::runtime_error {
        using std::runtime_error::runtime_error;
    };

private:
    // A slot, a list of slots or an event, with the text that says where it leads.
    struct Link {
        Component* component;
        void* value;
        const Description::Field* field;
        std::string text;
        pugi::xml_node node;
    };
    struct Mention {
        Component* component;
        pugi::xml_node node;
        bool isUsed;  // It came with a used template.
    };

    void ReadChild(Object& parent, pugi::xml_node node);
    void ReadUse(Object& parent, pugi::xml_node node);
    void ReadObject(Object& object, pugi::xml_node node);
    void ReadComponent(Object& object, pugi::xml_node node);
    void ReadFields(Component& component, void* record, const Description& description, pugi::xml_node node);
    void ReadField(Component& component, void* value, const Description::Field& field, const char* text,
                   pugi::xml_node node);
    void ReadList(Component& component, void* list, const Description::Field& field, pugi::xml_node node);

    void Resolve(const Link& link);
    void Bind(const Link& link, Object& target, std::string_view method);
    void FillSlots(const Mention& mention);

    Templates& _templates;
    XmlFile _file;
    std::vector<Link> _links;
    std::vector<Mention> _components;
};

}  // namespace platform
