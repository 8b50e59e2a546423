// Reads template files: lays other templates, styles and what a node says itself over each other, turns texts into
// values, and finds the nodes that fields refer to. Used by Template alone.
#pragma once

#include <map>
#include <pugixml.hpp>

#include "Engine/Scene/TemplateElement.h"

namespace quenrel {

// A parsed file that can say where an element stands.
struct XmlFile {
    std::string name;  // "Resources/UI/GameHUD.xml"
    std::string text;
    pugi::xml_document document;

    std::string Place(ptrdiff_t offset) const;
};

class TemplateReader {
public:
    // The file's root; none when there is no such file or it is damaged.
    std::unique_ptr<const TemplateElement> Read(const std::string& key);

    std::vector<std::string> mistakes;
    std::vector<std::string> emptyFields;  // fields that look for a node which isn't there

    // The styles are kept for all templates until this.
    static void ForgetStyles();

private:
    struct Source {
        pugi::xml_node element;
        const XmlFile* file;
        int depth = 0;  // how many templates and styles led here
    };
    using Sources = std::vector<Source>;  // what comes later counts more

    std::shared_ptr<const XmlFile> Load(const std::string& key);
    pugi::xml_node FindStyle(std::string_view name);
    std::unique_ptr<const TemplateElement> ReadTree(const Sources& sources);
    std::unique_ptr<TemplateElement> ReadNode(const Sources& sources, const TemplateElement* parent);
    void AddLayers(const Source& source, Sources& layers);
    void ReadNodeAttributes(const Sources& layers, TemplateElement& element);
    void ReadPart(const Source& source, TemplateElement& element);
    void Connect(TemplateElement& element);
    void Mistake(const Source& source, const std::string& text);

    std::vector<std::shared_ptr<const XmlFile>> _files;  // in use while reading
    size_t _nodes = 0;
};

}  // namespace quenrel
