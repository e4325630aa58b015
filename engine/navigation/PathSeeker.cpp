#include "engine/navigation/PathSeeker.h"

#include "engine/core/Fields.h"
#include "engine/core/Log.h"
#include "engine/navigation/FunnelModifier.h"
#include "engine/navigation/Navigation.h"
#include "engine/navigation/NavigationMesh.h"
#include "engine/navigation/NavigationPath.h"
#include "engine/navigation/PathObstacle.h"

namespace engine
{

namespace
{
const Registration<PathSeeker> PATH_SEEKER("PathSeeker");
} // namespace

bool PathSeeker::StartPath(std::shared_ptr<NavigationPath> inPath, Answer inAnswer)
{
	if (!IsDone() || !IsRunning() || inPath == nullptr)
	{
		return false;
	}
	m_Path = std::move(inPath);
	m_Answer = std::move(inAnswer);
	Navigation::Queue(*this);
	return true;
}

int PathSeeker::Search()
{
	if (m_Path == nullptr)
	{
		return 0;
	}
	int work = 1;
	if (const NavigationMesh* mesh = Navigation::Mesh())
	{
		m_Rules.Funnel = GetComponent<FunnelModifier>();
		work = FindPath(*mesh, m_Rules, *m_Path);
		PathObstacle::BendPath(*mesh, *m_Path);
	}
	else
	{
		m_Path->HasError = true;
	}
	// The callback may request the next path.
	const std::shared_ptr<NavigationPath> path = std::move(m_Path);
	m_Path = nullptr;
	const Answer answer = std::move(m_Answer);
	m_Answer = {};
	const Ref<PathSeeker> self(this);
	try
	{
		answer(path);
	}
	catch (const std::exception& error)
	{
		Log::Exception(LogName(), error);
	}
	if (self)
	{
		OnPathCompleted(path);
	}
	return work;
}

} // namespace engine
