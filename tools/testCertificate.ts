/**
 * For tests: what a virus scanner answers with in place of a server at 127.0.0.1. Only a system that is told to trusts it.
 * Made with `openssl`; it guards nothing.
 */
export const scanner = {
  key: `-----BEGIN PRIVATE KEY-----
MIGHAgEAMBMGByqGSM49AgEGCCqGSM49AwEHBG0wawIBAQQghyovVABuGbBOdTsM
73WNbp7uJ/Ycq9YC140eZo/ElMihRANCAASYhxhotB7+/ppxm3k9m70YGeuncyAs
/W4aJWc6KYuybmSxGHPkpkAkrr7bGhTWzdrUnu+wq5RsLbbGkyqvztQO
-----END PRIVATE KEY-----`,
  cert: `-----BEGIN CERTIFICATE-----
MIIBUzCB+6ADAgECAgEBMAoGCCqGSM49BAMCMBIxEDAOBgNVBAMMB3NjYW5uZXIw
IBcNMjAwMTAxMDAwMDAwWhgPMjEyMDAxMDEwMDAwMDBaMBIxEDAOBgNVBAMMB3Nj
YW5uZXIwWTATBgcqhkjOPQIBBggqhkjOPQMBBwNCAASYhxhotB7+/ppxm3k9m70Y
GeuncyAs/W4aJWc6KYuybmSxGHPkpkAkrr7bGhTWzdrUnu+wq5RsLbbGkyqvztQO
o0AwPjAPBgNVHREECDAGhwR/AAABMAwGA1UdEwQFMAMBAf8wHQYDVR0OBBYEFNxa
YFcyOFCReFbFihDIzuweSYrgMAoGCCqGSM49BAMCA0cAMEQCIFNOnLd/KNM2OndW
LqFIQrDTRSkl5u8/7VloQ4oh7BvXAiBu8qoF6Wf4VrA0yMTLTejl5TkM03DcKzBM
OpHTu6LBKw==
-----END CERTIFICATE-----`,
};
