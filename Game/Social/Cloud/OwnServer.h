// The server of a player who has set none: a child process on loopback that starts with the game and ends with it.
// Nobody waits for it but those who have something to ask.
#pragma once

#include <memory>

#include "Engine/Services/ChildProcess.h"
#include "Game/Social/Cloud/IServerAddress.h"

namespace quenrel {

class OwnServer : public IServerAddress, public Object {
public:
    OwnServer(Path program, const Path& data);

    std::string Public() const override { return {}; }
    // One that has ended, or couldn't start, gets another try.
    Task<std::string> FindAsync() override;

private:
    void Start();
    void ReadWhatItSaid();

    const Path _program, _data;
    std::unique_ptr<ChildProcess> _process;
    std::string _url;  // empty until it answers
    double _startedAt = 0;
};

}  // namespace quenrel
