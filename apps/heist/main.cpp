#include "apps/heist/Program.h"
#include "apps/heist/Roles.h"

namespace
{

constexpr const char* USAGE = R"(heist [--player FOLDER] [--width N --height N]
    Plays the game on this machine, with its own backend and match servers. F11 switches between full screen and window

heist --service URL [--player FOLDER] ...
    Plays the game with the backend at this address. HEIST_CA_FILE names the certificate of your own authority

heist --client [--address A.B.C.D] [--port N] [--name NAME] [--player FOLDER] ...
    Joins a match server directly, without an account

heist --server [--port N] [--mode NAME] [--map NAME] [--wait SECONDS]
    Match server for one match without accounts. Modes: TEST, MRB, SML, Random, GMV (horde)

heist --server --service URL [--address A.B.C.D] [--port N] [--closed FILE] [--title NAME] [--data FOLDER]
    Match server for the players of a backend. Needs its HEIST_MATCHMAKING_KEY and HEIST_TITLE_SECRET_KEY in the
    environment. Exits without players once the file of --closed exists

heist --backend [--port N] [--data FOLDER] [--certificate FILE --key FILE]
heist --backend --backup FILE [--data FOLDER]
    Backend with accounts and matchmaking, or a copy of its database. HEIST_CHANGES names a folder with the host's own
    prices and rules
)";

constexpr Role ROLES[] = {
    {"backend", RunBackendRole}, {"server", RunDedicatedServer, true},
    {"client", RunClient, true}, {"net-hash", PrintNetHash},
    {"", RunLocalGame, true},
};

} // namespace

int main(int inCount, char** inArguments)
{
	return RunProgram(inCount, inArguments, USAGE, ROLES);
}
