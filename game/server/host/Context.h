#pragma once

#include "engine/core/Event.h"

#include <functional>
#include <map>
#include <memory>
#include <stdexcept>
#include <typeindex>
#include <vector>

// How the parts of the server's start-up find each other. A signal is an event with a class of its own:
//
//     struct StartGameServerSignal : engine::Event<> {};
//
// Packages bind signals, data and commands; whoever needs one asks for it by its class.

// The instances of a context, one of each class.
class InjectionBinder
{
public:
	template <class T>
	void Bind()
	{
		m_Instances.try_emplace(typeid(T), std::make_shared<T>());
	}
	// The caller's, which must outlive the process's contexts; for all of them.
	template <class T>
	void BindForAllContexts(T& inInstance)
	{
		Shared()[typeid(T)] = std::shared_ptr<void>(&inInstance, [](void*) {});
	}
	// Throws for what nobody has bound.
	template <class T>
	T& GetInstance() const
	{
		return *static_cast<T*>(Find(typeid(T)));
	}

private:
	using Instances = std::map<std::type_index, std::shared_ptr<void>>;

	static Instances& Shared();
	void* Find(std::type_index inClass) const;

	Instances m_Instances;
};

// What signals set off. A command is made anew each time: it takes what it needs from the binder, then runs with the
// signal's arguments.
class CommandBinder
{
public:
	explicit CommandBinder(InjectionBinder& outInjection) : m_Injection(outInjection) {}

	template <class Signal>
	void Bind()
	{
		m_Injection.Bind<Signal>();
	}
	template <class Signal, class Command>
	void Bind()
	{
		Bind<Signal>();
		Connect<Command>(m_Injection.GetInstance<Signal>());
	}

private:
	template <class Command, class... Args>
	void Connect(engine::Event<Args...>& outSignal)
	{
		outSignal.Add([injection = &m_Injection](Args... inArgs) { Command(*injection).Execute(inArgs...); });
	}

	InjectionBinder& m_Injection;
};

// A component below a context's object that takes part in it.
class View
{
public:
	virtual ~View() = default;
};

// Which class acts for which view.
class MediationBinder
{
public:
	template <class ViewClass, class Mediator>
	void Bind()
	{
		m_Makers[typeid(ViewClass)] = [] { return std::make_shared<Mediator>(); };
	}
	// A view without a mediator needs none.
	void Mediate(const View& inView);

private:
	std::map<std::type_index, std::function<std::shared_ptr<void>()>> m_Makers;
	std::vector<std::shared_ptr<void>> m_Mediators;
};
