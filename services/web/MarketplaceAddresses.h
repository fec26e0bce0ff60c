#pragma once

/** Where the marketplace is. Both lie under a reserved domain until there is a service, so that nothing reaches a stranger. */
namespace MarketplaceAddresses
{
    /** The pages that open in the user's browser. */
    inline constexpr auto webSite = "https://cobaltforge.example";

    /** Where requests go unless the settings name another service. */
    inline constexpr auto defaultApiBase = "https://api.cobaltforge.example";
}
