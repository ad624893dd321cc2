/*
 * Gives the readers an XML element's child elements and reports trouble with the file, line and
 * tag where it stands. Text and comments between elements are no children, so readers needn't skip
 * them.
 */
#include "engine/animation/ContentElement.h"

#include "engine/core/Log.h"

std::string ContentElement::Where() const {
  return File.Path + ":" + std::to_string(File.LineOf(Xml)) + ": <" + Xml.name() + ">";
}

void ContentElement::Report(const std::string& what) const { LogError(Where() + " " + what); }

void ContentElement::ReportBad(const char* attribute) const {
  Report("has no " + std::string(attribute) + " that could be \"" + Text(attribute) + "\"");
}

std::vector<ContentElement> ContentElement::Children() const {
  std::vector<ContentElement> children;
  for (auto child : Xml.children()) {
    if (child.type() == pugi::node_element) children.push_back({File, child});
  }
  return children;
}
