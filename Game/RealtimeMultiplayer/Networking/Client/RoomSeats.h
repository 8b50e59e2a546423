// Who sits where in a match. There are as many seats as the room admits players, whoever comes and goes: nobody gets
// another part of the picture, or more ink, by coming back under another name.
//
//   const int seat = seats.SeatOf(sender);  // from 0; kNone for who found none, and isn't shown
//
// Who returns gets the old seat back. A newcomer takes the one that was left longest ago, but never that of a finished
// part. Only the server's actor numbers are certain. What players say of themselves finds them the seat of somebody who
// has left, if they have the key to it, and takes nothing from anybody who is here.
#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "Engine/Base/Event.h"

namespace quenrel {

class RoomSeats {
public:
    static constexpr int kNone = -1;

    struct Player {  // through all returns
        std::string Id, Name;
        int FirstActorNumber = 0, ActorNumber = 0;  // the latest
        int Seat = kNone;                           // none any more for a newcomer whose seat's first player is back
    };

    Event<const Player&> Taken;  // somebody sits down, for the first time or again

    void Open(int seats);  // for another room
    // When the match begins. Whoever looked into the lobby has no claim to a seat that is a player's by now.
    void ForgetAbsent();
    // Actor numbers only grow. One that is no news is that of another room with the same name.
    bool CanGoOnAs(int actorNumber) const { return !_stays.empty() && actorNumber > _stays.rbegin()->first; }

    // Each with its return key. Earlier builds have none.
    void EnterSelf(int actorNumber, const std::string& id, const std::string& key = "");
    void Enter(int actorNumber, const std::string& id, const std::string& name, const std::string& key = "");
    // A game may sign in only after it has entered. What somebody else is known by stays theirs.
    void Learn(int actorNumber, const std::string& id);
    void Leave(int actorNumber);
    void LeaveAll();  // as far as we know, once our own connection is gone
    void Finish(int actorNumber);
    // Whoever comes back draws nothing until the room has missed their old connection. So who claims to be somebody
    // that is still here, and draws, is somebody else.
    void BeginToDraw(int actorNumber);
    void Recall(int actorNumber, const std::string& id);  // who has come, drawn and gone while we were away

    bool Knows(const std::string& id) const;
    const Player* Find(int actorNumber) const;  // also under an earlier number, and after leaving
    int SeatOf(int actorNumber) const;          // where this number has sat, whatever happened since
    bool IsGuest(int actorNumber) const;        // in a seat that somebody else had first, and gets back
    const Player* SitterIn(int seat) const;     // the latest; none where nobody ever sat
    bool Sits(int actorNumber) const;           // now; nobody else is heard
    bool IsLocal(int actorNumber) const;        // a number that we hold, or have held in this match
    int PlayerOf(int actorNumber) const;        // the number under which this player first came

private:
    struct Entry : Player {
        std::string plainName, key;
        bool isHere = false, hasFinished = false, isGuest = false;
        int departure = 0;  // its place among all
    };
    struct Stay {
        Entry* player;
        int seat;
        bool isGuest;
    };
    struct Claim {
        int actorNumber;
        std::string id, name, key;
    };

    static bool HasKeyTo(const Entry& player, const std::string& key);
    Entry* FindAbsent(const std::string& value, std::string Entry::* what, const std::string& key) const;
    Entry* FindHere(const std::string& id, const std::string& key) const;
    Entry& Add();
    static void Introduce(Entry& player, const std::string& id, const std::string& name);
    void SitDown(Entry& player, int actorNumber);
    int FindFreeSeat() const;

    std::vector<std::unique_ptr<Entry>> _players;  // in the order of their first coming
    Entry* _self = nullptr;
    std::map<int, Stay> _stays;    // by actor number
    std::vector<Entry*> _sitters;  // the latest of each seat; none where nobody ever sat
    std::vector<Claim> _claims;    // to be somebody who is still here
    int _departures = 0;
};

}  // namespace quenrel
