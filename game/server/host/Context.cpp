#include "game/server/host/Context.h"

InjectionBinder::Instances& InjectionBinder::Shared()
{
	static Instances instances;
	return instances;
}

void* InjectionBinder::Find(std::type_index inClass) const
{
	for (const Instances* instances : {&m_Instances, static_cast<const Instances*>(&Shared())})
	{
		const auto found = instances->find(inClass);
		if (found != instances->end())
		{
			return found->second.get();
		}
	}
	throw std::logic_error(std::string("no instance is bound for ") + inClass.name());
}

void MediationBinder::Mediate(const View& inView)
{
	const auto maker = m_Makers.find(typeid(inView));
	if (maker != m_Makers.end())
	{
		m_Mediators.push_back(maker->second());
	}
}
