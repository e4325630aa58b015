#pragma once

#include "engine/core/LoadPriority.h"
#include "engine/core/Resources.h"

#include <cstdint>

namespace engine
{

// Time-slices asynchronous loading (background loading): never in the frame of the request, and one asset per frame in
// all. High priority lifts the second limit.
class LoadThrottle
{
public:
	explicit LoadThrottle(LoadPriority inPriority);

	// Poll it once a frame. If it returns true, load now: the slot of this frame is used up.
	bool IsDue() const;

private:
	LoadPriority m_Priority;
	std::int64_t m_OrderFrame;
};

// Background load: a resource that is read in one of the next frames.
template <class T>
class ResourceRequest
{
public:
	ResourceRequest(std::string inPath, LoadPriority inPriority) : m_Path(std::move(inPath)), m_LoadThrottle(inPriority)
	{
	}

	// Poll it once a frame: it loads the resource when its turn comes.
	bool IsDone()
	{
		if (!m_IsDone && m_LoadThrottle.IsDue())
		{
			m_IsDone = true;
			m_Asset = Resources::Load<T>(m_Path);
		}
		return m_IsDone;
	}
	// nullptr until it is done, and if there is no such resource.
	const std::shared_ptr<T>& Asset() const { return m_Asset; }

private:
	std::string m_Path;
	LoadThrottle m_LoadThrottle;
	bool m_IsDone = false;
	std::shared_ptr<T> m_Asset;
};

} // namespace engine
