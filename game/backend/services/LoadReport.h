#pragma once

#include <memory>
#include <string>

// One request of a load, announced with the messages `PfDataReceived` or `PfDataFailed` exactly once, whatever comes of
// it. Screens listen to these messages as well, so they are also sent for requests outside of any load. Copies are the
// same request.
class LoadReport
{
public:
	explicit LoadReport(std::string inLabel);

	void Received() const { m_State->Announce(true); }
	void Failed() const { m_State->Announce(false); }

	// The requests between these two belong to one pass of a load; older ones no longer count.
	static void BeginPass();
	static void EndPass();
	// For a listener of the messages: false while a request is announced that the present pass does not wait for.
	static bool IsOfPresentPass() { return !s_IsForeign; }

private:
	struct State
	{
		std::string Label;
		int Pass = 0;
		bool IsAnnounced = false;

		~State(); // what nobody has announced by then has failed
		void Announce(bool inIsReceived);
	};

	std::shared_ptr<State> m_State;

	static inline int s_Pass = 0;
	static inline bool s_IsSending = false;
	static inline bool s_IsForeign = false;
};
