#pragma once

#include "foundation/CqAlive.h"
#include "serialization/CqJsonObject.h"

#include <functional>
#include <string>
#include <utility>
#include <vector>

/// Which objects an owned list holds after a text was read into it.
struct CqJsonListMatch
{
    /// One for each element of the text; null where none can hold it.
    std::vector<CqJsonObject*> elements;
    /// Present objects that no element named and that stay behind the others.
    std::vector<CqJsonObject*> kept;
    /// Present objects that the text no longer names.
    std::vector<CqAlive<CqJsonObject>> removed;

    std::vector<CqJsonObject*> list() const;
};

/// Finds an object for each element: one from `takeOffered`, a present one, or one
/// from `create`. Both functions may give null.
///
/// Lists whose objects have ids match by id, so that objects keep their identity, and
/// what no element names goes. Where an element finds no object, those stay that
/// `create` couldn't bring back either: the text may mean one of them. Several with one
/// id are taken one after the other. `idsOf` gives an object's id and the former one, which
/// counts where no other object has it. Lists without any ids match by type, and lose what
/// no element finds only with `replacesNew`. Nothing is changed or destroyed here.
///
/// A constructor may ask the host, who adds and deletes nodes before it answers. So
/// `present` is asked again once all is created, and counts as it is then.
CqJsonListMatch
cqMatchJsonList(const std::function<std::vector<CqJsonObject*>()>& present, const std::vector<long long>& ids,
                const std::vector<std::string>& typeIds,
                const std::function<std::pair<long long, long long>(const CqJsonObject&)>& idsOf,
                const std::function<CqJsonObject*(long long, const std::string&)>& takeOffered,
                const std::function<CqJsonObject*(const std::string&)>& create, bool replacesNew);
