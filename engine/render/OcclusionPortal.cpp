#include "engine/render/OcclusionPortal.h"

#include "engine/core/Fields.h"
#include "engine/render/RunningList.h"

namespace engine
{

namespace
{
const Registration<OcclusionPortal> OCCLUSION_PORTAL_REGISTRATION("OcclusionPortal");
RunningList<OcclusionPortal> g_RunningOcclusionPortals;
} // namespace

void OcclusionPortal::HandleEnabled()
{
	g_RunningOcclusionPortals.Add(*this);
}

void OcclusionPortal::HandleDisabled()
{
	g_RunningOcclusionPortals.Remove(*this);
}

const std::vector<OcclusionPortal*>& OcclusionPortal::All()
{
	return g_RunningOcclusionPortals.All();
}

void OcclusionPortal::Describe(TypeDescription& outType)
{
	outType.Field("IsOpen", &OcclusionPortal::IsOpen);
}

} // namespace engine
