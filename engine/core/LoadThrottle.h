#pragma once

#include "engine/core/LoadPriority.h"
#include "engine/core/Resources.h"

#include <cstdint>

namespace engine
{

// When something that was ordered may be read: never in the frame of the order, and one thing a frame for all who
// wait, so that the game goes on smoothly. With high priority everything is read at once.
class LoadThrottle
{
public:
	explicit LoadThrottle(LoadPriority inPriority);

	// Ask once a frame. Whoever gets his turn has to use it.
	bool IsDue() const;

private:
	LoadPriority m_Priority;
	std::int64_t m_OrderFrame;
};

// A resource that is read in one of the coming frames.
template <class T>
class ResourceRequest
{
public:
	ResourceRequest(std::string inPath, LoadPriority inPriority) : m_Path(std::move(inPath)), m_LoadThrottle(inPriority)
	{
	}

	// Ask once a frame.
	bool IsDone()
	{
		if (!m_IsDone && m_LoadThrottle.IsDue())
		{
			m_IsDone = true;
			m_Asset = Resources::Load<T>(m_Path);
		}
		return m_IsDone;
	}
	// None before it is done, and when there is no such resource.
	const std::shared_ptr<T>& Asset() const { return m_Asset; }

private:
	std::string m_Path;
	LoadThrottle m_LoadThrottle;
	bool m_IsDone = false;
	std::shared_ptr<T> m_Asset;
};

} // namespace engine
