#include "engine/navigation/NavigationAgent.h"

#include "engine/core/Fields.h"
#include "engine/core/Time.h"
#include "engine/navigation/Navigation.h"
#include "engine/navigation/NavigationPath.h"
#include "engine/navigation/PathSearch.h"

#include <algorithm>

namespace engine
{

namespace
{

const Registration<NavigationAgent> NAVIGATION_AGENT_REGISTRATION("NavigationAgent");

constexpr float ARRIVAL = 0.3f; // maximum horizontal distance to the target, in metres

} // namespace

void NavigationAgent::Describe(TypeDescription& outType)
{
	outType.Field("Speed", &NavigationAgent::m_Speed);
}

bool NavigationAgent::CalculatePath(const Vector3& inPlace, std::shared_ptr<NavigationPath>& outPath) const
{
	outPath = std::make_shared<NavigationPath>(0, Holder().Position(), inPlace);
	if (Navigation::Mesh() == nullptr)
	{
		outPath->HasError = true;
		return false;
	}
	FindPath(*Navigation::Mesh(), {}, *outPath);
	if (outPath->HasError || outPath->Points.empty())
	{
		return false;
	}
	const Vector3 missing = outPath->Points.back() - inPlace;
	return Vector3{missing.X, 0.0f, missing.Z}.Length() < ARRIVAL;
}

void NavigationAgent::SetPath(std::shared_ptr<NavigationPath> inPath)
{
	m_Path = std::move(inPath);
	m_NextPoint = 0;
}

void NavigationAgent::SetDestination(const Vector3& inPlace)
{
	std::shared_ptr<NavigationPath> path;
	CalculatePath(inPlace, path);
	SetPath(path->HasError ? nullptr : path);
}

float NavigationAgent::RemainingDistance() const
{
	float distance = 0.0f;
	Vector3 place = Holder().Position();
	for (std::size_t i = m_NextPoint; m_Path != nullptr && i < m_Path->Points.size(); ++i)
	{
		distance += Distance(place, m_Path->Points[i]);
		place = m_Path->Points[i];
	}
	return distance;
}

void NavigationAgent::HandleUpdate()
{
	const Vector3 start = Holder().Position();
	Vector3 place = start;
	float way = m_Speed * Time::Delta();
	while (way > 0.0f && m_Path != nullptr && m_NextPoint < m_Path->Points.size())
	{
		const Vector3& next = m_Path->Points[m_NextPoint];
		const float distance = Distance(place, next);
		if (distance > way)
		{
			place = place + (next - place) * (way / distance);
			break;
		}
		place = next;
		way -= distance;
		++m_NextPoint;
	}
	const Vector3 moved = place - start;
	m_Velocity = Time::Delta() > 0.0f ? moved / Time::Delta() : Vector3();
	const Vector3 ahead{moved.X, 0.0f, moved.Z};
	if (ahead.Length() > 1e-4f)
	{
		Holder().SetRotation(Quaternion::LookRotation(ahead));
	}
	Holder().SetPosition(place);
}

} // namespace engine
