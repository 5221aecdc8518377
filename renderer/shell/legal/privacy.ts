/** Explains what happens to the player's data. */
export const PRIVACY_TEXT = `WINGLOOM PRIVACY POLICY
Effective date: 1 December 2026

This policy explains what information Wingloom processes, why, and what you can do about it. It covers the Wingloom program and its online services.

Operator: Wingloom
Web site: https://wingloom.example
Contact: privacy@wingloom.example

1. INFORMATION WE PROCESS
- Account: the identifier and the e-mail address of the Google account that you sign in with.
- Profile: your captain name, the name and tag of your company, and the language of the game.
- Game data: money, aircraft, staff, items, missions, and the hubs of your company.
- Flight data from your simulator: position, speed, altitude, fuel, aircraft type and similar readings while you fly a mission.
- Technical data: the version of the program, the time and the outcome of requests, and your network address, which every internet connection reveals.
- What you send us: feedback and reports about airports.

2. WHY WE PROCESS IT
- To run the game: to know your company, to validate flights and to pay for them.
- To keep the game fair: to detect false flight data and the misuse of accounts.
- To fix faults, to answer you and to improve the game.

3. GOOGLE SIGN-IN
You sign in on Google's own page in your browser. Wingloom never sees your password. From Google we receive the identifier and the e-mail address of your account, and nothing else from it.

4. GAME DATA HELD BY THE SERVER
The game server holds what your company owns and earns. Other players can see your captain name, your company's name and tag, its hub, its records on the leaderboard, and your aircraft on the map while you fly.

5. CLOUD SAVE AND LOCAL STORAGE
Your saved game is stored on your computer. While you are signed in, a copy is kept in the cloud, so that you can go on playing on another computer. Your sign-in is kept in your system's credential store or in an encrypted file. Settings such as volume and language stay on your computer.

6. SHARING
We do not sell your data. We pass it on only:
- to companies that run servers for us, and only for that;
- where the law requires us to;
- as far as the game shows it to other players, as described above.

7. PUBLIC FEEDBACK BOARD
Feedback that you send may be shown on a public board together with your captain name. Please do not write anything there that others should not read.

8. RETENTION
We keep account and game data as long as you have an account. Technical records are deleted or made anonymous after 90 days, unless we need them longer to look into a fault or misuse.

9. SECURITY
Data travels over encrypted connections. Access to the servers is limited to those who need it. No system is perfectly safe: tell us if you find a weakness.

10. CHILDREN
Wingloom is not directed at children who are too young to agree to the use of their data themselves. If you think that such a child has an account, write to us and we will delete it.

11. YOUR RIGHTS AND CHOICES
You may ask us:
- which data we hold about you, and for a copy of it;
- to correct or to delete it;
- to limit its use, or to stop a use that you object to.
You may also complain to the data protection authority of the place where you live.

12. ACCOUNT DELETION
Write to us from the e-mail address of your account. We then delete the account, the game data on the server and the cloud copy of your save within 30 days. You delete the saved game on your computer by removing the program's data folder.

13. INTERNATIONAL PROCESSING
Our servers may be located in a country other than yours. Where the law requires it, we protect the data there by contract.

14. OUTSIDE SERVICES
Maps, weather, flight plans and the exact time come from third-party services. They receive what a request to them needs, such as the part of the map that you look at, the code of an airport and your network address. Their own policies apply.

15. CHANGES TO THIS POLICY
When the game or the law changes, we may have to change this policy. The current text is shown whenever a new game is started.

16. CONTACT
Operator: Wingloom
Web site: https://wingloom.example
E-mail: privacy@wingloom.example
`.replaceAll('\n', '\r\n');
