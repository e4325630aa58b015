#include "engine/net/NetListener.h"

#include "engine/core/ComponentScheduler.h"

#include <vector>

namespace engine
{

namespace
{

std::vector<NetListener*>& Living()
{
	static std::vector<NetListener*> living;
	return living;
}

} // namespace

// Not in HandleEnabled, because derived classes that override it would have to call the base's.
NetListener::NetListener()
{
	Living().push_back(this);
}

NetListener::~NetListener()
{
	std::erase(Living(), this);
}

void NetListener::ForEach(const std::function<void(NetListener&)>& inCall)
{
	const std::vector<Ref<NetListener>> listeners(Living().begin(), Living().end());
	for (const Ref<NetListener>& listener : listeners)
	{
		if (listener && listener->IsRunning())
		{
			ComponentScheduler::Guard(*listener, [&] { inCall(*listener); });
		}
	}
}

} // namespace engine
