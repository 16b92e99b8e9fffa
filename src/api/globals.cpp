#include "foundation/CqGlobals.h"

#include "api/papers.h"
#include "foundation/CqGlobalState.h"
#include "host/CqMouseMove.h"
#include "host/CqTimer.h"
#include "host/CqWindowMessages.h"
#include "render/CqFontMetrics.h"
#include "render/CqImage.h"
#include "render/CqImageHelper.h"
#include "render/CqLayoutHelper_CAIRO.h"
#include "render/CqTextMeasurer.h"
#include "scene/CqRetirement.h"
#include "widgets/CqGlobalHint.h"

// Every global of the library. They are constructed in this order when it
// loads and destroyed in the reverse one when it unloads; a global may use
// those above it.

std::string cqDefaultFontName = "Arial";
int cqDefaultFontSize = 12;
std::mutex cqGlobalMutex;
CqNamedCallback cqHostCallback = nullptr;
bool cqDebugExActivated = false;
int CqRetirement::s_openScopes = 0;
std::vector<CqObject*> CqRetirement::s_retired;
std::atomic<long long> CqTimer::s_lastId{0};
CqMouseMove cqLastMouseMove;
CqGlobalHint cqGlobalHint;
std::vector<std::string> cqPaperNames;
std::vector<std::string> cqLocalizedPaperNames;
std::map<CqImageHelper::ResourceKey, std::unique_ptr<CqImage>> CqImageHelper::s_resourceImages;
CqLayoutHelper_CAIRO cqTextMeasurer;
CqFontMetricsCache cqFontMetricsCache;
