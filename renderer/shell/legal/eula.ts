/** What the player agrees to before founding a company. */
export const EULA_TEXT = `WINGLOOM END-USER LICENSE AGREEMENT
Effective date: 1 December 2026

This agreement is between you and the operator of Wingloom ("we", "us"). It covers the Wingloom program and the online services that it uses. By choosing "Agree & Continue" you accept it. If you do not accept it, do not start a game.

1. LICENSE GRANT
We give you a personal, non-exclusive, non-transferable and revocable license to install Wingloom on computers that you use, and to play it for your own enjoyment. The program is licensed to you, not sold.

2. DEMO AND DEVELOPMENT STATUS
Wingloom is a beta version. Features may change, be incomplete or be removed, and faults may occur. We may have to correct or reset game data when a fault has damaged it. We will tell you beforehand where we can.

3. ACCOUNT AND ONLINE SERVICES
Playing requires a Google account and an internet connection. You are responsible for what happens under your account. Keep your account secure, and tell us if you think that somebody else is using it.

4. PERMITTED USE
You may:
- play the game together with a flight simulator that you are licensed to use;
- record, stream and share what you play, even if the platform pays you for it;
- keep copies of your own flight records.

5. PROHIBITED CONDUCT
You may not:
- send false flight data, or change the program or its saved games to gain money, experience or rank;
- disrupt the services, or access other players' data that is not shown to you;
- use names or messages that insult, threaten or deceive others;
- sell, rent or pass on accounts or game data;
- reverse engineer the program, except where the law allows it regardless of this agreement.

6. VIRTUAL ITEMS AND GAME DATA
Money, aircraft, staff, items and ranks exist only in the game. They have no value outside it, cannot be exchanged for real money and do not become your property. The game server decides what your company owns.

7. UPDATES
The program checks for updates and may require one before you can continue playing. Updates are part of the program and are covered by this agreement.

8. OUTSIDE SOFTWARE AND SERVICES
Wingloom works with third-party software and services, such as your flight simulator, sign-in, maps and weather. Their own terms apply to them, and we are not responsible for them. Weather, maps, routes and airports in Wingloom are for simulation only. Never use them for real flight.

9. INTELLECTUAL PROPERTY
The program, its pictures, texts and sounds belong to us or to those who licensed them to us. Open-source parts are covered by their own licenses, which are named in the program's documentation.

10. FEEDBACK
You may send us suggestions and reports. We may use them to improve Wingloom without owing you payment. Please send nothing confidential.

11. SUSPENSION AND TERMINATION
You may end this agreement at any time by removing the program and asking us to delete your account. We may suspend or close an account that breaks this agreement. Where it is fair to do so, we will warn you first and hear your side.

12. DISCLAIMER
The program and the services are provided as they are, without a promise that they will be free of faults or always available. Your legal rights as a consumer are not affected.

13. LIMITATION OF LIABILITY
As far as the law allows, we are not liable for indirect damage or for the loss of game data, progress or expected gains. Nothing here limits liability for intentional misconduct, gross negligence, personal injury, or anything else for which it cannot be limited by law.

14. CHANGES TO THE AGREEMENT
We may change this agreement when the game, its services or the law change. The current text is shown whenever a new game is started. If you do not agree to a change, stop using the program.

15. GOVERNING LAW
The law of the country in which the operator is established applies. As a consumer you keep the protection of the law of the country in which you live.

16. CONTACT
Operator: Wingloom
Web site: https://wingloom.example
E-mail: support@wingloom.example
`.replaceAll('\n', '\r\n');
