// The composition container: one object per contract for the app's life, made on first use.
//
//   services.Single<ILocalizationService, LocalizationService>();
//   services.Single<IMainThreadDispatcher>([](Container&) { return ...; });
//   ...
//   services.Get<ILocalizationService>().Initialize();
//
// Constructors take their services as pointers, in any order; each is found by its type. A contract that nobody
// registered throws when it is first asked for, and says who asked.
#pragma once

#include <functional>
#include <memory>
#include <stdexcept>
#include <string>
#include <type_traits>
#include <typeindex>
#include <unordered_map>
#include <vector>

#include "Engine/Base/Ref.h"

namespace quenrel {

class Container;

namespace detail {

// Stands for any constructor parameter that is a pointer to a contract.
struct AnyService {
    Container& container;
    template <class T>
    operator T*() const;
};

template <class T, class... Found>
std::unique_ptr<T> Construct(Container& container) {
    if constexpr (std::is_constructible_v<T, Found...>) {
        return std::make_unique<T>(Found{container}...);
    } else {
        static_assert(sizeof...(Found) < 32, "no constructor that takes only pointers to services");
        return Construct<T, Found..., AnyService>(container);
    }
}

}  // namespace detail

class Container {
public:
    Container() = default;
    Container(const Container&) = delete;
    ~Container();  // the youngest service first

    // `Contract` is answered by one `Implementation`; further contracts of the same object are named after it.
    template <class Contract, class Implementation, class... MoreContracts>
    void Single() {
        Register<Contract>([](Container& c) -> std::shared_ptr<Contract> {
            return std::shared_ptr<Contract>(detail::Construct<Implementation>(c));
        });
        (Alias<MoreContracts, Contract, Implementation>(), ...);
    }
    template <class Contract>
    void Single(std::function<std::unique_ptr<Contract>(Container&)> make) {
        Register<Contract>([make = std::move(make)](Container& c) { return std::shared_ptr<Contract>(make(c)); });
    }
    // An object that somebody else owns, such as a component that survives scene loads.
    template <class Contract>
    void Use(Contract& existing) {
        Register<Contract>([&existing](Container&) { return std::shared_ptr<Contract>(&existing, [](Contract*) {}); });
    }

    template <class Contract>
    Contract& Get() {
        return *static_cast<Contract*>(Find(typeid(Contract)));
    }
    // Every service that nobody asked for yet: for the test that none lacks another one.
    void MakeAll();
    // Makes an object of a class that isn't registered, with its services.
    template <class T>
    std::unique_ptr<T> Make() {
        return detail::Construct<T>(*this);
    }

private:
    struct Entry {
        std::function<std::shared_ptr<void>(Container&)> make;
        std::shared_ptr<void> object;
    };

    template <class Contract, class Maker>
    void Register(Maker make) {
        _entries[typeid(Contract)] = Entry{std::move(make), nullptr};
    }
    template <class Contract, class First, class Implementation>
    void Alias() {
        Register<Contract>([](Container& c) {
            return std::shared_ptr<Contract>(static_cast<Implementation*>(&c.Get<First>()), [](Contract*) {});
        });
    }
    void* Find(std::type_index type);

    std::unordered_map<std::type_index, Entry> _entries;
    std::vector<std::type_index> _made;       // in order
    std::vector<std::type_index> _beingMade;  // each asked for by the one before it
};

template <class T>
detail::AnyService::operator T*() const {
    return &container.Get<T>();
}

}  // namespace quenrel
