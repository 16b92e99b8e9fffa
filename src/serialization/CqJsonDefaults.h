#pragma once

#include <string>

class CqJsonObject;
class CqJsonObjectFactory;

/// `text` without the members that equal those of a fresh object of the same
/// type, in `root` and in every object that it owns. A part has to equal also those
/// that a fresh owner has in its place. Ids, types, versions, references and owned
/// objects always stay, and so does every member of an object that the factory can't
/// create.
std::string cqWithoutDefaults(const std::string& text, CqJsonObject& root, CqJsonObjectFactory& factory);
