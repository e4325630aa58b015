#include "engine/navigation/NavigationLink.h"

#include "engine/core/Fields.h"
#include "engine/core/Log.h"
#include "engine/navigation/Navigation.h"
#include "engine/navigation/NavigationMesh.h"

namespace engine
{

namespace
{
const Registration<NavigationLink> NAVIGATION_LINK("NavigationLink");
} // namespace

void NavigationLink::Describe(TypeDescription& outType)
{
	outType.Field("End", &NavigationLink::m_End);
	outType.Field("IsOneWay", &NavigationLink::m_IsOneWay);
	outType.Field("Tag", &NavigationLink::m_Tag);
}

Vector3 NavigationLink::EndPoint() const
{
	return m_End ? m_End->Position() : StartPoint();
}

void NavigationLink::HandleEnabled()
{
	Navigation::Register(*this);
	Apply(false);
}

void NavigationLink::HandleDisabled()
{
	Navigation::Unregister(*this);
	if (NavigationMesh* mesh = Navigation::Mesh(); mesh != nullptr && m_IsJoined)
	{
		mesh->RemoveLink(*this);
	}
	m_IsJoined = false;
}

void NavigationLink::Apply(bool inForceNewCheck)
{
	NavigationMesh* const mesh = Navigation::Mesh();
	if (mesh == nullptr || !m_End || (m_IsJoined && !inForceNewCheck))
	{
		return;
	}
	mesh->RemoveLink(*this);
	m_IsJoined = mesh->AddLink(*this);
	if (!m_IsJoined)
	{
		Log::Warning(LogName() + " has an end off the navigation mesh");
	}
}

} // namespace engine
