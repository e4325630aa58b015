#pragma once

#include "engine/core/Event.h"

#include <functional>
#include <map>
#include <memory>
#include <stdexcept>
#include <typeindex>
#include <vector>

// Dependency injection (inversion of control) for the server's start-up. Packages bind signals, data and commands, and
// code that needs one requests it by its class. A signal is an event with a class of its own:
// `struct StartGameServerSignal : engine::Event<> {};`

// The container of a context: one instance of each class.
class InjectionBinder
{
public:
	template <class T>
	void Bind()
	{
		m_Instances.try_emplace(typeid(T), std::make_shared<T>());
	}
	// Binds the caller's instance for all contexts. It must outlive them.
	template <class T>
	void BindForAllContexts(T& inInstance)
	{
		Shared()[typeid(T)] = std::shared_ptr<void>(&inInstance, [](void*) {});
	}
	// Throws std::logic_error if the class is not bound.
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

// Connects signals to commands. Each signal creates a new command, which gets its dependencies from the binder and runs
// with the signal's arguments.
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

// A component on or below a context's object, which can have a mediator.
class View
{
public:
	virtual ~View() = default;
};

// Creates the mediators of views, by class.
class MediationBinder
{
public:
	template <class ViewClass, class Mediator>
	void Bind()
	{
		m_Makers[typeid(ViewClass)] = [] { return std::make_shared<Mediator>(); };
	}
	// Does nothing if the view has no mediator.
	void Mediate(const View& inView);

private:
	std::map<std::type_index, std::function<std::shared_ptr<void>()>> m_Makers;
	std::vector<std::shared_ptr<void>> m_Mediators;
};
